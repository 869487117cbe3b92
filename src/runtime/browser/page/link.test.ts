/*
 * Breaks the page's link to a real WebSocket server on this computer, and checks that the open
 * request fails, the loss is told once and later messages arrive in order.
 */
import type { AddressInfo } from 'node:net'
import { afterEach, expect, test, vi } from 'vitest'
import { WebSocket, WebSocketServer } from 'ws'
import { hostPacking } from '../hostPacking'
import { Connection } from '../wire/connection'
import type { Frame } from '../wire/packing'
import { connect } from './link'

/**
 * Port 0 lets the system pick a free one, which the test reads back for `location.host`.
 */
const server = new WebSocketServer({ host: '127.0.0.1', port: 0 })
afterEach(() => {
  for (const socket of server.clients) socket.terminate()
  server.close()
  vi.unstubAllGlobals()
})

test('a page whose link breaks gets a new one, and everything that it sends meanwhile arrives', async () => {
  const heard: string[] = []
  server.on('connection', (socket) => {
    const host = new Connection((frame) => socket.send(frame), hostPacking, {
      message: (channel) => void heard.push(channel),
      request: (channel) => (channel === 'never' ? new Promise(() => {}) : channel),
    })
    socket.on('message', (frame: Frame) => host.accept(frame))
  })
  vi.stubGlobal('WebSocket', WebSocket)
  vi.stubGlobal('location', { host: `127.0.0.1:${(server.address() as AddressInfo).port}` })
  const lost = vi.fn()
  const page = connect('key', { message: () => {}, request: () => {} }, lost)
  expect(await page.invoke('first')).toBe('first')

  // Its answer never comes, so the request is surely still open when the sockets are cut.
  const open = page.invoke('never')
  for (const socket of server.clients) socket.terminate()
  await expect(open).rejects.toThrow('closed')
  expect(lost).toHaveBeenCalledOnce()
  page.send('one')
  page.send('two')
  // Sent after the two messages, so its answer also means that the host has heard them.
  expect(await page.invoke('last')).toBe('last')
  expect(heard).toEqual(['one', 'two'])
})
