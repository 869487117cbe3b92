/** Where `passElement` stands in a document. */
export const PASS_PATH = ',placemark,extendeddata,pass'

/** Tells on which pass of the track a waypoint stands. Other programs leave out what is in a namespace of ours. */
export const passElement = (pass: number | undefined): string =>
  pass ? `<velmora:pass xmlns:velmora="urn:velmora">${pass}</velmora:pass>` : ''
