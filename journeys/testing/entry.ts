// The entry of a journey's copy: the application's own, and then a probe for the process that started it.
// No release is built from this file.
import type { DesktopWindow, MenuRow } from '@quendal/window-layer/port'
import { type AnswerOf, Peer } from '@quendal/window-layer/wire/peer'
import { layer } from '../../main'
import { builtAuthConfig } from '../../main/built/sign-in/config'
import { THIS_MACHINE } from '../../main/start/machine'
import type { Probe } from './probe'

// The port that a built app's sign-in returns to is fixed, and journeys run side by side.
const auth = { ...builtAuthConfig(false), redirectPort: Number(process.env.JOURNEY_REDIRECT_PORT) }
Object.assign(THIS_MACHINE, { built: { auth } })

// Weeks that a benchmark plays take minutes: whatever waits for longer than a minute comes sooner.
const haste = Number(process.env.JOURNEY_HASTE ?? 1)
for (const wait of ['after', 'every'] as const) {
  const asAlways = layer.clock[wait].bind(layer.clock)
  layer.clock[wait] = (ms, run) => asAlways(ms > 60_000 ? ms / haste : ms, run)
}

// The system draws menus and dialogs, so their words are noted on the way there.
let menus: readonly MenuRow[] = []
let dialog: AnswerOf<Probe['dialog']> = null
const setMenus = layer.menus.setApplicationMenu.bind(layer.menus)
layer.menus.setApplicationMenu = (rows) => {
  menus = rows
  setMenus(rows)
}
const showDialog = layer.dialogs.message.bind(layer.dialogs)
layer.dialogs.message = (options) => {
  const shown = { message: options.message, buttons: options.buttons ?? [] }
  dialog = shown
  return showDialog(options).finally(() => {
    // Another may have taken its place.
    if (dialog === shown) dialog = null
  })
}

function pagesOf(window: DesktopWindow) {
  const size = window.contentSize()
  const menuBar = window.bounds().height - size.height
  const views = window.views().map((view) => ({ page: view.page, bounds: view.bounds() }))
  return [{ page: window.page, bounds: { x: 0, y: 0, ...size } }, ...views]
    .filter(({ page, bounds }) => page.address() !== '' && bounds.width > 0 && bounds.height > 0)
    .map(({ page, bounds }) => ({ page, area: { ...bounds, y: bounds.y + menuBar } }))
    .reverse()
}

const shownWindows = () => layer.windows.all().filter((window) => window.isVisible())

const journey = new Peer<Record<never, never>, Probe>(
  (line) => process.send?.(line),
  {
    windows: () =>
      shownWindows().map((window) => ({
        title: window.title(),
        pages: pagesOf(window).map(({ page, area }) => ({ id: page.id, area })),
      })),
    evaluate({ page: id, expression }) {
      const found = shownWindows()
        .flatMap(pagesOf)
        .find(({ page }) => page.id === id)
      if (!found) throw new Error('the page is gone')
      return found.page.evaluate(expression)
    },
    menus: () => menus,
    dialog: () => dialog,
  },
  console.error,
)
// A second start, by a link or a desktop entry, has no such channel.
process.on('message', (line) => journey.receive(String(line)))
