import { fileURLToPath } from 'node:url'
import vue from '@vitejs/plugin-vue'
import { defineConfig } from 'vite'

const path = (relative: string) => fileURLToPath(new URL(relative, import.meta.url))

const isOrganizerSuite = process.env.ORGANIZER_SUITE === 'on'
/** Beside the build without the suite, not in its place. */
const output = isOrganizerSuite ? 'dist/organizer-' : 'dist/'

/** Four parts from one set of sources: the page, the script that runs before it, the panorama's frame, and the core. */
export default defineConfig({
  plugins: [vue()],
  define: { __ORGANIZER_SUITE__: JSON.stringify(isOrganizerSuite) },
  resolve: { alias: { '@': path('./src') } },
  // The core serves pictures and texts from `resources` itself.
  publicDir: false,
  build: {
    emptyOutDir: true,
    reportCompressedSize: false,
    chunkSizeWarningLimit: 10_000,
    target: 'chrome123',
  },
  environments: {
    client: { build: { outDir: `${output}page` } },
    preload: {
      consumer: 'client',
      build: {
        outDir: `${output}preload`,
        rolldownOptions: {
          input: path('./src/runtime/browser/page/preload.ts'),
          output: { format: 'iife', entryFileNames: 'preload.js' },
        },
      },
    },
    panorama: {
      consumer: 'client',
      build: {
        outDir: `${output}panorama`,
        rolldownOptions: {
          input: path('./src/panorama/main.ts'),
          output: { format: 'iife', entryFileNames: 'panorama.js' },
        },
      },
    },
    core: {
      consumer: 'server',
      // What the core needs at its start: one file loads faster than the many of these packages.
      resolve: { noExternal: ['fflate', 'jpeg-js', 'pngjs', 'saxes', 'xmlchars', 'ws'] },
      build: {
        outDir: `${output}core`,
        ssr: true,
        target: 'node20',
        rolldownOptions: {
          input: path('./src/runtime/browser/main.ts'),
          output: { entryFileNames: 'main.js' },
        },
      },
    },
  },
  builder: {
    async buildApp({ environments: { client, preload, panorama, core }, build }) {
      await Promise.all([client!, preload!, panorama!, core!].map(build))
    },
  },
})
