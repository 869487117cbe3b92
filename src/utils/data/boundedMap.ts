/** A map that forgets a tenth of its entries, those put in first, before it would grow beyond its limit. */
export class BoundedMap<K, V> extends Map<K, V> {
  constructor(
    private readonly limit: number,
    entries: Iterable<readonly [K, V]> = [],
  ) {
    super()
    for (const [key, value] of entries) this.set(key, value)
  }

  override set(key: K, value: V): this {
    if (this.size >= this.limit && !this.has(key)) {
      const oldest = this.keys()
      for (let left = Math.ceil(this.limit / 10); left > 0; left--) this.delete(oldest.next().value!)
    }
    return super.set(key, value)
  }
}
