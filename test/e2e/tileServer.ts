import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { PNG } from 'pngjs'

const tile = PNG.sync.write(new PNG({ width: 256, height: 256 }))

export interface TileServer {
  address: string
  /** The paths that were asked for. */
  asked: string[]
  close(): void
}

/** A server on this machine in the place of those on the web. `answer` gives what is no tile: a record, a script or a status. */
export async function startTileServer(
  answer: (path: string) => object | string | number | undefined = () => undefined,
): Promise<TileServer> {
  const asked: string[] = []
  const server = createServer((request, response) => {
    const path = request.url ?? ''
    asked.push(path)
    const other = answer(path)
    // Like many of them, it does not let pages read its answers unless they are records.
    if (typeof other === 'object')
      return void response.setHeader('Access-Control-Allow-Origin', '*').end(JSON.stringify(other))
    if (typeof other === 'string')
      return void response.setHeader('Content-Type', 'text/javascript').end(other)
    response.writeHead(other ?? 200, { 'Content-Type': 'image/png' }).end(tile)
  })
  await new Promise<void>((resolve) => server.listen(0, '127.0.0.1', resolve))
  const { port } = server.address() as AddressInfo
  return { address: `http://127.0.0.1:${port}`, asked, close: () => void server.close() }
}
