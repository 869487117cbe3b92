/** The bytes of a picture that a page has sent as a text. */
export const dataUrlBytes = (url: string): Buffer<ArrayBuffer> =>
  Buffer.from(url.slice(url.indexOf(',') + 1), 'base64')
