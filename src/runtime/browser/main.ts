import { startCore } from '@/background'
import { createHost } from './host'

const host = await createHost()
startCore(host.runtime)
host.becomeReady()
