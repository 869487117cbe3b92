import { build } from '../../scripts/build.js'
import { setUp } from '../../scripts/setup.js'

/** Once before all tests, so that they don't build side by side. */
export default function prepare(): void {
  setUp()
  build()
}
