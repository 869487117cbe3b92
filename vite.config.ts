import { fileURLToPath } from 'node:url'
import vue from '@vitejs/plugin-vue'
import { defineConfig } from 'vite'

const path = (relative: string) => fileURLToPath(new URL(relative, import.meta.url))

/** Three parts from one set of sources: the page, the script that runs before it, and the core. */
export default defineConfig({
  plugins: [vue()],
  define: { __ORGANIZER_SUITE__: JSON.stringify(process.env.ORGANIZER_SUITE === 'on') },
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
    client: { build: { outDir: 'dist/page' } },
    preload: {
      consumer: 'client',
      build: {
        outDir: 'dist/preload',
        rolldownOptions: {
          input: path('./src/runtime/browser/page/preload.ts'),
          output: { format: 'iife', entryFileNames: 'preload.js' },
        },
      },
    },
    core: {
      consumer: 'server',
      build: {
        outDir: 'dist/core',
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
    async buildApp({ environments: { client, preload, core }, build }) {
      await Promise.all([client!, preload!, core!].map(build))
    },
  },
})
