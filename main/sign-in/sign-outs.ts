/** Keeps sign-ins and sign-outs apart: no sign-in that began before a sign-out takes effect after it. */
export class SignOuts {
  #next = new AbortController()

  /**
   * Aborted by the next sign-out that begins. Take it before anything is awaited, and send it with every request: an aborted
   * one stores no cookie.
   */
  get untilNext(): AbortSignal {
    return this.#next.signal
  }

  begin(): void {
    const overtaken = this.#next
    this.#next = new AbortController()
    overtaken.abort(new Error('signed out meanwhile'))
  }
}
