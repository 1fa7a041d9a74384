import { isPromise } from '@quendal/design-system/press/outcome'
import { runReported } from '@quendal/design-system/press/run-reported'
import { toast } from '@quendal/kit/notify'
import {
  type CheckboxItem,
  type CommandItem,
  entriesOf,
  isCheckboxItem,
  isCommandItem,
  type MenuSection,
} from './entries'
import type { ToastPromise } from './host'

const logFailure = (label: string, what: string) => (error: unknown) =>
  console.error(`[ItemMenu] "${label}" ${what}`, error)

/** The menu has closed by the time the action fails, so the failure is told as a button's would be. */
export function runEntryAction(label: string, action: () => unknown, what = 'failed'): void {
  runReported(async () => action()).catch(logFailure(label, what))
}

export function runMenuCommand({ label, toast: texts, onSelect }: CommandItem, toastPromise?: ToastPromise): void {
  runEntryAction(label, () => {
    const result = onSelect?.()
    if (!texts || !isPromise(result)) return result
    const { loading, success, error = 'Something went wrong' } = texts
    const work = Promise.resolve(result)
    // The notice that follows the work tells of its failure.
    work.catch(toastPromise ? () => {} : logFailure(label, 'failed'))
    const follow = toastPromise ?? toast.promise
    follow(work, { loading, success, error: (reason) => (typeof error === 'function' ? error(reason) : error) })
    return undefined
  })
}

export function runMenuToggle(entry: Pick<CheckboxItem, 'label' | 'onCheckedChange'>, checked: boolean): void {
  runEntryAction(entry.label, () => entry.onCheckedChange(checked), 'toggle failed')
}

/** The entry of the top level that a key chooses. */
export function entryOfShortcut(
  sections: readonly MenuSection[],
  { key, metaKey, ctrlKey, altKey }: Pick<KeyboardEvent, 'key' | 'metaKey' | 'ctrlKey' | 'altKey'>,
): CommandItem | CheckboxItem | undefined {
  if (metaKey || ctrlKey || altKey || key.length > 1) return undefined
  return entriesOf(sections)
    .filter((entry) => isCommandItem(entry) || isCheckboxItem(entry))
    .find(
      ({ hidden, disabled, shortcutKey }) => !hidden && !disabled && shortcutKey?.toLowerCase() === key.toLowerCase(),
    )
}
