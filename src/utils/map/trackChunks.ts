import type { ChangedStretch } from '../route/track/changedStretch'

/** A piece of the track that is drawn alike. Its line ends at the first point of the next one. */
export interface TrackChunk {
  /** Lasts as long as the piece itself, wherever edits before it may move it. */
  id: number
  from: number
  /** Position after the last point. */
  to: number
  look: number
}

/** Points that a renderer takes in one go without a gap in the animation. */
const CHUNK_LENGTH = 500

/** Cuts the track into pieces, so that an edit costs the drawing only the piece in which it happens. */
export class TrackChunks {
  private chunks: TrackChunk[] = []
  private nextId = 1

  /** `visible` masks the part of a point's look that this drawing shows. */
  constructor(private readonly visible: number) {}

  get all(): readonly TrackChunk[] {
    return this.chunks
  }

  /** Takes a change of the track over; answers the pieces that it replaces and those in their place. */
  follow(
    { from, to, shift }: ChangedStretch,
    looks: Uint8Array,
  ): { removed: TrackChunk[]; added: TrackChunk[] } {
    // The leg before the first changed point ends at that point.
    const first = this.chunks.findIndex((chunk) => chunk.to >= from)
    const start = first < 0 ? this.chunks.length : first
    let end = start
    while (end < this.chunks.length && this.chunks[end]!.from < to - shift) end++

    const removed = this.chunks.slice(start, end)
    for (const chunk of this.chunks.slice(end)) {
      chunk.from += shift
      chunk.to += shift
    }
    const added = this.cut(
      Math.min(from, removed[0]?.from ?? from),
      Math.max(to, (removed.at(-1)?.to ?? 0) + shift),
      looks,
    )
    this.chunks.splice(start, end - start, ...added)
    return { removed, added }
  }

  private cut(from: number, to: number, looks: Uint8Array): TrackChunk[] {
    const chunks: TrackChunk[] = []
    for (let start = from; start < to;) {
      const look = looks[start]! & this.visible
      let end = start + 1
      while (end < to && (looks[end]! & this.visible) === look) end++
      const pieces = Math.max(1, Math.round((end - start) / CHUNK_LENGTH))
      for (let piece = 0; piece < pieces; piece++)
        chunks.push({
          id: this.nextId++,
          from: start + Math.round(((end - start) * piece) / pieces),
          to: start + Math.round(((end - start) * (piece + 1)) / pieces),
          look,
        })
      start = end
    }
    return chunks
  }
}
