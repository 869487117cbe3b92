import { build } from '../../scripts/build.js'
import { setUp } from '../../scripts/setup.js'

/** Once before all tests, so that they don't build side by side: the program, and that with the organiser suite. */
export default function prepare(): void {
  setUp()
  build()
  build('on')
}
