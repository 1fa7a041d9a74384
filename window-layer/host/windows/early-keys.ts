// Whoever asks for a page to write in begins at once, long before the page has come and its field has the keyboard.
import Gtk from 'gi://Gtk?version=3.0'
import WebKit2 from 'gi://WebKit2?version=4.1'
import { CALM_MS } from '../../../shared/kit/presses/times'
import { WORLD } from '../../wire/in-page'
import { afterTurns, evaluate } from '../pages/scripts'

/** What comes later would surprise people. */
const LONGEST_ON_ITS_WAY_MS = 15_000
/** Some pages make their field only once they have loaded, and others give it the keyboard only at a press. */
const LONGEST_WITHOUT_FIELD_MS = 5000

/** They would send what nobody has seen yet, or lead away from it. */
const ACTING_KEYS = ['Enter', 'Tab']

type HandOn = (to: Gtk.Widget) => void
type Take = (key: string, handOn: HandOn) => void

/** By page that has the keyboard: what takes the keys that are typed there for one that has no field yet. */
const early = new WeakMap<Gtk.Widget, Take>()

/** Returns whether the key has come too early for its page. It is then handed on in its time, or never. */
export function keepIfEarly(page: Gtk.Widget, key: string, handOn: HandOn): boolean {
  early.get(page)?.(key, handOn)
  return early.has(page)
}

/** Ends when the page next gets the keyboard. */
const getsKeyboard = (page: Gtk.Widget) =>
  new Promise<void>((resolve) => {
    const got = page.connect('focus-in-event', () => {
      page.disconnect(got)
      resolve()
      return false
    })
  })

/** Until the window that was asked for comes, what is typed still goes to the page in front. Returns how to end that. */
function takeFromFront(take: Take): () => void {
  const window = Gtk.Window.list_toplevels().find((one) => one instanceof Gtk.Window && one.is_active)
  const front = window instanceof Gtk.Window ? window.get_focus() : null
  if (!front) return () => {}
  const end = () => early.get(front) === take && early.delete(front)
  early.set(front, take)
  // Whoever comes back to it means it.
  void getsKeyboard(front).then(end)
  return end
}

/**
 * To be called when such a page gets the keyboard. What is typed comes into its first field, if that is on a page of the
 * origin and not for a password. When the person turns to something else before, it comes nowhere.
 */
export function keepKeysForField(view: WebKit2.WebView, origin: string): void {
  if (early.has(view)) return
  const keys: HandOn[] = []
  let typedAt = 0
  let hasGivenUp = false
  const take: Take = (key, handOn) => {
    typedAt = Date.now()
    if (!hasGivenUp && !ACTING_KEYS.includes(key)) keys.push(handOn)
  }
  early.set(view, take)
  const leaveFront = view.get_mapped() ? undefined : takeFromFront(take)
  const isInFront = view.has_focus || getsKeyboard(view)
  const end = () => {
    clearTimeout(late)
    leaveFront?.()
    for (const listener of listeners) view.disconnect(listener)
    early.delete(view)
  }
  /** Nor does the page get the rest of what is being typed. */
  const giveUp = () => {
    hasGivenUp = true
    keys.length = 0
    const calmIn = typedAt + CALM_MS - Date.now()
    if (calmIn > 0) giveUpIn(calmIn)
    else end()
  }
  const giveUpIn = (ms: number) => {
    clearTimeout(late)
    late = setTimeout(giveUp, ms)
  }
  let late = setTimeout(giveUp, LONGEST_ON_ITS_WAY_MS)

  const look = async () => {
    // A document that goes before it has a field makes room for the next.
    const answer = await evaluate(view, `takesEarlyKeys(${JSON.stringify(origin)})`, WORLD).catch(() => null)
    if (!answer || early.get(view) !== take) return
    if (answer.value !== true) return giveUp()
    await isInFront
    // Input methods have to hear of the field, and then of what each key has changed.
    for (let handOn: HandOn | undefined = () => {}; handOn; handOn = keys.shift()) {
      handOn(view)
      await afterTurns(view, 1)
      if (early.get(view) !== take) return
    }
    end()
  }
  const listeners = [
    view.connect('notify::is-focus', () => view.is_focus || end()),
    view.connect('load-changed', (_view, event) => {
      if (event === WebKit2.LoadEvent.COMMITTED) void look()
      if (event === WebKit2.LoadEvent.FINISHED && !hasGivenUp) giveUpIn(LONGEST_WITHOUT_FIELD_MS)
    }),
  ]
  if (view.uri) void look()
}
