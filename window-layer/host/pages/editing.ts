import type { EditCommand } from '../../wire'
import type { MadeKey } from '../../wire/in-page'
import type { EnginePage } from './page'
import { callInWorld } from './scripts'

/** Of cutting, copying and pasting a page hears by events of their own, but of these only by their keys. */
const KEYS: Partial<Record<EditCommand, MadeKey>> = {
  Undo: { key: 'z', code: 'KeyZ', keyCode: 90, ctrlKey: true },
  Redo: { key: 'Z', code: 'KeyZ', keyCode: 90, ctrlKey: true, shiftKey: true },
  Delete: { key: 'Delete', code: 'Delete', keyCode: 46 },
  SelectAll: { key: 'a', code: 'KeyA', keyCode: 65, ctrlKey: true },
}

/**
 * Carries out an editing command. The engine knows only texts: what else can be edited, such as the cells of a table, is
 * the page's own, so that it gets the command's key first.
 */
export async function edit(slot: { readonly engine?: EnginePage }, command: EditCommand, keyUnused: boolean) {
  const key = keyUnused ? undefined : KEYS[command]
  const isDone = key && slot.engine && (await callInWorld(slot.engine.view, 'pressKey', key))
  if (!isDone) slot.engine?.view.execute_editing_command(command)
}
