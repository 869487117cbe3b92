/** `npm start`: brings the program's folder to the version that was agreed to, then launches it. */
import { fileURLToPath } from 'node:url'
import { installUpdate } from './update.js'

installUpdate(fileURLToPath(new URL('..', import.meta.url)))
// Loaded only now, as the new version has it.
await import('./launch.js')
