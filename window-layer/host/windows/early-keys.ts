// Whoever asks for a page to write in begins at once, long before the page has come and its field has the keyboard.
import Gtk from 'gi://Gtk?version=3.0'
import WebKit2 from 'gi://WebKit2?version=4.1'
import { CALM_MS } from '../../../shared/kit/presses/times'
import type { KeyQuestion } from '../../wire'
import { WORLD } from '../../wire/in-page'
import { afterTurns, evaluate } from '../pages/scripts'

/** What comes later would surprise people. */
const LONGEST_ON_ITS_WAY_MS = 15_000
/** Some pages make their field only once they have loaded, and others give it the keyboard only at a press. */
const LONGEST_WITHOUT_FIELD_MS = 5000
/** A page that may have no field has use for other keys. */
const FIELD_MAY_COME_WITHIN_MS = 500

/** They would send what nobody has seen yet, or lead away from it. */
const ACTING_KEYS = ['Enter', 'Tab']
/** Whoever sees an app moves on in it by these, and has not begun to write. */
const MOVING_KEYS = /^(Arrow|Page|Tab$|Enter$|Escape$|Home$|End$)/

type HandOn = (to: Gtk.Widget) => void
type Take = (press: KeyQuestion['press'], handOn: HandOn) => void

/** By page that has the keyboard: what takes the keys that are typed there for one that has no field yet. */
const early = new WeakMap<Gtk.Widget, Take>()

/** Returns whether the key has come too early for its page. It is then handed on in its time, or never. */
export function keepIfEarly(page: Gtk.Widget, press: KeyQuestion['press'], handOn: HandOn): boolean {
  early.get(page)?.(press, handOn)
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

function pageInFront(): Gtk.Widget | null {
  const window = Gtk.Window.list_toplevels().find((one) => one instanceof Gtk.Window && one.is_active)
  return window instanceof Gtk.Window ? window.get_focus() : null
}

/** Until the window that was asked for comes, what is typed still goes to the page in front. Returns how to end that. */
function takeFrom(front: Gtk.Widget | null, take: Take): () => void {
  if (!front) return () => {}
  const end = () => early.get(front) === take && early.delete(front)
  early.set(front, take)
  // Whoever comes back to it means it.
  void getsKeyboard(front).then(end)
  return end
}

/** A page that is still saving may keep the person for longer. */
const LONGEST_LEAVING_MS = 1000

/** By page that the person is leaving: what they have typed since, for the one that takes its place. */
const typedLeaving = new WeakMap<Gtk.Widget, HandOn[]>()

/** To be called once the person has chosen what takes the page's place. Where nothing does, the page gets it after all. */
export function holdKeysOfLeaving(page: Gtk.Widget): void {
  const keys: HandOn[] = []
  const take: Take = ({ key }, handOn) => void (ACTING_KEYS.includes(key) || keys.push(handOn))
  early.set(page, take)
  typedLeaving.set(page, keys)
  setTimeout(() => {
    if (early.get(page) !== take) return
    early.delete(page)
    for (const handOn of keys) handOn(page)
  }, LONGEST_LEAVING_MS)
}

interface EarlyPage {
  readonly origin: string
  /** It may also have no field that waits for letters. */
  readonly isApp?: boolean
  /** The page that it takes the place of, which gets none of them. */
  readonly replaced?: Gtk.Widget
}

/**
 * To be called when such a page gets the keyboard. What is typed comes into its first field, if that is on a page of the
 * origin and not for a password. When the person turns to something else before, it comes nowhere.
 */
export function keepKeysForField(view: WebKit2.WebView, { origin, isApp = false, replaced }: EarlyPage): void {
  if (early.has(view)) return
  const keys = (replaced && typedLeaving.get(replaced)) ?? []
  let typedAt = 0
  let isThere = false
  let hasGivenUp = false
  const take: Take = ({ type, key }, handOn) => {
    const isSeen = isApp && isThere && view.has_focus && keys.length === 0
    if (isSeen && type === 'keyDown' && MOVING_KEYS.test(key)) return end()
    typedAt = Date.now()
    if (!hasGivenUp && !ACTING_KEYS.includes(key)) keys.push(handOn)
  }
  early.set(view, take)
  const front = isApp ? (replaced ?? null) : pageInFront()
  const leaveFront = view.get_mapped() ? undefined : takeFrom(front, take)
  const isInFront = view.has_focus || getsKeyboard(view)
  const end = () => {
    if (early.get(view) !== take) return
    clearTimeout(late)
    leaveFront?.()
    for (const listener of listeners) view.disconnect(listener)
    early.delete(view)
  }
  /** Nor does the page get the rest of what is being typed. */
  const giveUp = () => {
    if (isApp && hasGivenUp) return end()
    hasGivenUp = true
    keys.length = 0
    // What is typed until it comes is not for the page in front either.
    if (isApp) return void Promise.resolve(isInFront).then(end)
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
    const given = [origin, isApp ? FIELD_MAY_COME_WITHIN_MS : null].map((value) => JSON.stringify(value))
    const answer = await evaluate(view, `takesEarlyKeys(${given})`, WORLD).catch(() => null)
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
    view.connect('destroy', end),
    view.connect('load-changed', (_view, event) => {
      if (event === WebKit2.LoadEvent.COMMITTED) {
        isThere = (view.get_uri() ?? '').startsWith('https:')
        void look()
      }
      if (event === WebKit2.LoadEvent.FINISHED && !hasGivenUp) giveUpIn(LONGEST_WITHOUT_FIELD_MS)
    }),
  ]
  if (view.uri) void look()
}
