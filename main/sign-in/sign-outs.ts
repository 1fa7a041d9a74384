/** Keeps sign-ins and sign-outs apart: no sign-in that began before a sign-out takes effect after it. */
export class SignOuts {
  #next = new AbortController()

  /**
   * The signal is aborted by the first sign-out that begins after this call: the work sends it with every request, and an
   * aborted request stores no cookie.
   */
  between<T>(work: (signedOut: AbortSignal) => Promise<T>): Promise<T> {
    return work(this.#next.signal)
  }

  begin(): void {
    const overtaken = this.#next
    this.#next = new AbortController()
    overtaken.abort(new Error('signed out meanwhile'))
  }
}
