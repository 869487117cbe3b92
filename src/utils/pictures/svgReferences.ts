const MAX_DRAWN = 50_000

interface Part {
  elements: number
  uses: string[]
}

/**
 * Counts what a picture draws when every part that is named elsewhere is drawn there again: a few
 * lines of parts that name each other twice would otherwise keep the page busy for hours.
 */
export class ReferenceCost {
  private readonly picture: Part = { elements: 0, uses: [] }
  private readonly parts = new Map<string, Part>()
  private readonly open: (Part | null)[] = []

  enter(attributes: ReadonlyMap<string, string>): void {
    const id = attributes.get('id')
    const part = id === undefined ? null : { elements: 0, uses: [] }
    if (part) this.parts.set(id!, part)
    this.open.push(part)
    const uses = Array.from(attributes.values()).flatMap((value) =>
      Array.from(
        value.matchAll(/^#(.+)$|url\(\s*["']?#([^"')]+)/g),
        ([, whole, inner]) => whole ?? inner!.trim(),
      ),
    )
    for (const around of [this.picture, ...this.open]) {
      if (!around) continue
      around.elements++
      around.uses.push(...uses)
    }
  }

  leave(): void {
    this.open.pop()
  }

  check(): void {
    const costs = new Map<string, number>()
    const costOf = (part: Part): number =>
      part.uses.reduce((sum, id) => {
        if (!costs.has(id)) {
          costs.set(id, Infinity) // Stands while the part is being counted: one that holds itself never ends.
          const named = this.parts.get(id)
          costs.set(id, named ? costOf(named) : 0)
        }
        return sum + costs.get(id)!
      }, part.elements)
    if (costOf(this.picture) > MAX_DRAWN) throw new Error('The SVG picture repeats its parts too often')
  }
}
