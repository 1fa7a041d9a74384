// Runs in every frame while a screen reader does, in the world that the page cannot see. It makes up for what the engine
// keeps from the reader.
import { sayPlace, tellNews, watchFocus } from './focus-for-screen-readers'
import { watchHeadings } from './headings-for-screen-readers'
import { mendForScreenReaders } from './mend-for-screen-readers'
import { watchMessages } from './messages'
import { RENEWS_BY_LAYOUT } from './renew-for-screen-readers'
import { report } from './report'
import { keepTabsOut } from './tabs-for-screen-readers'

/** Readers break off what they say when they are told where the keyboard is. */
const PLACE_IS_SAID_MS = 250

/** A page of someone else's inside this one could put words into its mouth. */
function belongsToPage(): boolean {
  try {
    return window.top?.document !== undefined
  } catch {
    // The engine refuses the question to frames of another origin.
    return false
  }
}

// The engine runs all scripts again when a page writes itself anew by `document.write`.
if (!('helpsReader' in globalThis)) {
  Object.assign(globalThis, { helpsReader: true, sayPlace })
  mendForScreenReaders(document)
  watchFocus(document)
  // The readers of newer systems ask for headings anew once something has come around the place where they are.
  if (RENEWS_BY_LAYOUT) watchHeadings(document, tellNews)
  keepTabsOut()
  if (belongsToPage()) {
    const sayAgain = watchMessages(document, (text) => void report({ about: 'message', text }))
    Object.assign(globalThis, { sayStatus: () => void setTimeout(sayAgain, PLACE_IS_SAID_MS) })
  }
}
