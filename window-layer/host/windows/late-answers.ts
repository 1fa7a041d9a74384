import Gdk from 'gi://Gdk?version=3.0'
import type Gtk from 'gi://Gtk?version=3.0'

/** How IBus and Fcitx mark a key that they have taken, and one that they hand back because they write nothing for it. */
const TAKEN = 1 << 24
const HANDED_BACK = 1 << 25

/** Nobody's typing waits longer for an input method that has gone. */
const LONGEST_ANSWER_MS = 500

const { KEY_PRESS, KEY_RELEASE } = Gdk.EventType

const isMarked = (event: Gdk.Event, mark: number) => (event.get_state()[1] & mark) !== 0
const nameOf = (event: Gdk.Event) => `${event.get_keycode()[1]} ${event.get_time()}`

interface Question {
  readonly key: Gdk.Event
  readonly view: Gtk.Widget
  end(): void
  /** The name of what it was asked by. */
  by?: string
}

/**
 * These input methods live in a process of their own. They take each key at first, and hand a space or Enter back later, while the
 * engine draws at once what they write: on a busy page that came before the space, and went into the field that Enter had left.
 */
export class LateAnswers {
  #latestRelease: Gdk.Event | undefined
  #question: Question | undefined
  #isForPage = false
  /** Keys that have come up, and that the input method has not handed back yet. */
  readonly #releases = new Set<string>()

  /** Ends once the input method has done all that it does for a key that the view was given. True if the page gets that key. */
  async after(key: Gdk.Event, view: Gtk.Widget | null): Promise<boolean> {
    if (!view || !isMarked(key, TAKEN)) return false
    if (key.get_event_type() === KEY_RELEASE) this.#releases.add(nameOf(key))
    if (key.get_event_type() !== KEY_PRESS) return false
    this.#isForPage = false
    const late = setTimeout(() => this.#question?.end(), LONGEST_ANSWER_MS)
    await new Promise<void>((end) => {
      this.#question = { key, view, end }
      this.#ask()
    })
    clearTimeout(late)
    this.#question = undefined
    this.#releases.clear()
    return this.#isForPage
  }

  /** It says nothing of a key that it keeps, but answers in order, and has no use for a key that comes up once more. */
  #ask(): void {
    const release = this.#latestRelease?.copy()
    if (!this.#question || this.#question.by || !release) return
    this.#question.by = nameOf(release)
    this.#question.view.event(release)
  }

  /** Whom a key is for that the input method hands back. Nothing for any other key. */
  hear(event: Gdk.Event): 'page' | 'nobody' | undefined {
    const isRelease = event.get_event_type() === KEY_RELEASE
    if (!isMarked(event, HANDED_BACK)) {
      if (isRelease) this.#latestRelease = event.copy()
      if (isRelease) this.#ask()
      return undefined
    }
    if (isRelease) {
      if (this.#releases.delete(nameOf(event)) || this.#question?.by !== nameOf(event)) return 'page'
      this.#question.end()
      return 'nobody'
    }
    if (this.#question?.key.get_keycode()[1] !== event.get_keycode()[1]) return undefined
    this.#isForPage = true
    return 'page'
  }
}
