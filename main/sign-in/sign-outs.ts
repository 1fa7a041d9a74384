/**
 * Keeps sign-ins and sign-outs apart: no sign-in that began before a sign-out takes effect after it, and none runs
 * during one.
 */
export class SignOuts {
  #next = new AbortController()
  #ended: Promise<void> = Promise.resolve()

  /**
   * Runs the work once the sign-outs under way have ended. The signal is aborted by the first sign-out that begins
   * after this call: the work sends it with every request, and an aborted request stores no cookie.
   */
  async between<T>(work: (signedOut: AbortSignal) => Promise<T>): Promise<T> {
    const { signal } = this.#next
    await this.#ended
    return work(signal)
  }

  run(signOut: () => Promise<void>): Promise<void> {
    const overtaken = this.#next
    const outcome = this.#ended.then(signOut)
    this.#next = new AbortController()
    // The caller handles the failure. Whoever waits for the end goes on either way.
    this.#ended = outcome.catch(() => {})
    overtaken.abort(new Error('signed out meanwhile'))
    return outcome
  }
}
