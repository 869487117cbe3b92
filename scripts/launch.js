/** Installs and builds what is missing, then opens the program. */
import { pathToFileURL } from 'node:url'
import { build } from './build.js'
import { setUp } from './setup.js'

setUp()
const core = build()
// npm runs scripts in the project's folder; files on the command line are meant from where the user is.
if (process.env.npm_lifecycle_event === 'start') process.chdir(process.env.INIT_CWD ?? '.')
await import(pathToFileURL(core).href)
