/** Does one piece of work after the other. One that fails is a matter of whoever added it, and holds up none. */
export class Queue {
  private last: Promise<unknown> = Promise.resolve()
  private waiting = 0

  add<T>(work: () => T | Promise<T>): Promise<T> {
    this.waiting++
    const done = this.last.then(work).finally(() => this.waiting--)
    this.last = done.catch(() => undefined)
    return done
  }

  get isBusy(): boolean {
    return this.waiting > 0
  }

  /** Over when all work that has been added so far has ended. */
  async settled(): Promise<void> {
    await this.last
  }
}
