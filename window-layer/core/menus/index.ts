import { Emitter } from '../../emitter'
import type { App, MenuEvents, MenuRow, Menus } from '../../port'
import type { Host, KeyQuestion, Keys, ShownRow } from '../../wire'
import type { CoreWindow } from '../windows/window'
import { isEditCommand, isRepeatable, type StandardAction, type StandardItem, standardItems } from './roles'
import { isPressed, parseShortcut } from './shortcut'

/** A row that can be pressed: it is not greyed, nor in a greyed menu. */
interface LiveRow extends Pick<StandardItem, 'id' | 'role'> {
  /** Made of what the row does, so that a press on a menu that has just been replaced cannot hit another row. */
  readonly action: string
  readonly keys: Keys | undefined
}

const actionOf = ({ id, role }: Pick<StandardItem, 'id' | 'role'>) => (role ? `role:${role}` : `id:${id ?? ''}`)

type CarryOut = (action: StandardAction, window: CoreWindow | undefined, keyUnused: boolean) => void

export class CoreMenus extends Emitter<MenuEvents> implements Menus {
  applicationRows: readonly MenuRow[] = []

  readonly #app: App
  readonly #host: Host
  readonly #carryOut: CarryOut
  #shown: readonly ShownRow[] = []
  #live: readonly LiveRow[] = []
  #liveInDock: readonly LiveRow[] = []

  constructor(app: App, host: Host, carryOut: CarryOut) {
    super()
    this.#app = app
    this.#host = host
    this.#carryOut = carryOut
  }

  get hasBar(): boolean {
    return this.#shown.length > 0
  }

  setApplicationMenu(rows: readonly MenuRow[]): void {
    const live: LiveRow[] = []
    const shown = this.#resolve(rows, live)
    // Drawing the same menu again would close it under the person's pointer.
    const changed = JSON.stringify(shown) !== JSON.stringify(this.#shown)
    this.applicationRows = rows
    this.#live = live
    this.#shown = shown
    if (changed) this.show()
  }

  setDockMenu(rows: readonly MenuRow[]): void {
    if (this.#app.system !== 'darwin') return
    const live: LiveRow[] = []
    this.#resolve(rows, live)
    this.#liveInDock = live
  }

  show(): void {
    this.#host.tell('menu.set', { rows: this.#shown })
  }

  /** Answers whether there is such a row. `keyUnused`: the page has had the row's key, and made no use of it. */
  press(action: string, window: CoreWindow | undefined, keyUnused = false): boolean {
    const row = [...this.#live, ...this.#liveInDock].find((live) => live.action === action)
    if (row?.role) this.#carryOut(row.role, window, keyUnused)
    else if (row?.id !== undefined) this.emit('pressed', row.id, window ?? null)
    return row !== undefined
  }

  /** Presses the row whose shortcut the key is, and answers whether there was one. */
  pressShortcut(question: KeyQuestion, window: CoreWindow | undefined): boolean {
    if (question.press.type !== 'keyDown') return false
    // Editing keys are the page's first: an editor has an undo of its own.
    const row = this.#live.find(
      ({ keys, role }) => keys && isEditCommand(role) === question.unused && isPressed(keys, question.press),
    )
    if (!row) return false
    // Held a moment too long, the key that closes a window would go on to close the next ones.
    return (question.press.repeated && !isRepeatable(row.role)) || this.press(row.action, window, question.unused)
  }

  /** The rows to draw. Those that can be pressed, hidden ones too, are added to `live`. */
  #resolve(rows: NonNullable<StandardItem['submenu']>, live: LiveRow[]): readonly ShownRow[] {
    const standard = standardItems(this.#app.name)
    return rows.flatMap((given): ShownRow[] => {
      if (given === 'separator') return [given]
      const row = { ...(given.role && standard[given.role]), ...given }
      const { id, role, label = '', checked, icon, enabled = true, visible = true } = row
      const keys = row.shortcut === undefined ? undefined : parseShortcut(row.shortcut, this.#app.system)
      const submenu = row.submenu && this.#resolve(row.submenu, enabled ? live : [])
      const action = actionOf(row)
      if (enabled && !submenu) live.push({ id, role, action, keys })
      return visible ? [{ action, label, enabled, checked, icon, keys, submenu }] : []
    })
  }
}
