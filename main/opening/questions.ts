import type { Services } from '../services'

type Host = Pick<Services, 'layer' | 'installed' | 'changes'>

/**
 * Asks before something is taken from the person. One question is open at a time: the next takes its place, in whichever
 * window it is asked. A question goes with the person whom it was put to.
 */
export class Questions {
  readonly #host: Host
  #open: { readonly closing: AbortController; readonly isOver: () => boolean } | null = null

  constructor(host: Host) {
    this.#host = host
    host.changes.listen(() => {
      if (this.#open?.isOver()) this.#open.closing.abort()
    })
  }

  /** Whether the person pressed `yes`. */
  async confirmed(message: string, detail: string, yes: string): Promise<boolean> {
    const { dialogs, windows } = this.#host.layer
    this.#open?.closing.abort()
    const question = { closing: new AbortController(), isOver: this.#personLeft() }
    this.#open = question
    const buttons = { buttons: [yes, 'Cancel'], defaultButton: 1, cancelButton: 1 }
    const { signal } = question.closing
    const pressed = await dialogs.message({
      type: 'warning',
      message,
      detail,
      ...buttons,
      parent: windows.focused(),
      signal,
    })
    if (this.#open === question) this.#open = null
    return pressed === 0 && !question.isOver()
  }

  /** Tells whether somebody has signed out, or another person in, since now. */
  #personLeft(): () => boolean {
    const { installed } = this.#host
    const person = installed.person()
    const signedOut = installed.signedOut()
    // Who has only just signed in is known a moment later.
    return () => (installed.signedOut() && !signedOut) || (person !== null && installed.person() !== person)
  }
}
