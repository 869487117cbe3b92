import { readFile } from 'node:fs/promises'

/**
 * Serves the document of the street-level panorama, which loads a script from the network. Whoever asks
 * for it, its policy gives it an origin of its own, without the program's cookie, storage and pages.
 */
export const panoramaServer =
  (scriptFile: string) =>
  async (path: string): Promise<Response | null> => {
    if (path !== '/panorama') return null
    const script = await readFile(scriptFile, 'utf8')
    const page = `<!doctype html><meta charset="utf-8"><title>Street View</title>
<style>html, body { height: 100%; margin: 0; background: #000 }</style>
<body><script>${script.replaceAll('</script', '<\\/script')}</script>`
    return new Response(page, {
      headers: {
        'Content-Type': 'text/html; charset=utf-8',
        'Content-Security-Policy': 'sandbox allow-scripts',
      },
    })
  }
