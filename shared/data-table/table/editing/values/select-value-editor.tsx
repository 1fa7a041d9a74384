import type { ValueEditorProps } from '@quendal/data-table/table/editing/editor-props'
import { focusAtEnd } from '@quendal/data-table/table/editing/focus-at-end'
import { OptionList, soughtIn } from '@quendal/design-system/option-combobox/option-list'
import { cellText } from '@quendal/design-system/rows/cell-text'
import { useImperativeHandle, useLayoutEffect, useRef } from 'react'

/** The choices, of which the typed letters leave those that match. */
export function SelectValueEditor(props: ValueEditorProps) {
  const { value, options, seed, label, read, onCommit, onClose, finishRef } = props
  const list = useRef<HTMLDivElement>(null)
  useLayoutEffect(() => focusAtEnd(list.current?.querySelector('input')), [])
  const start = cellText(value)
  const labels = new Map(options.map((option) => [option.value, option.label]))
  const pick = (option: unknown, ...end: Parameters<typeof onClose>) => {
    if (option === start || onCommit(option) === undefined) onClose(...end)
  }

  /** Tab takes the lit choice, as Enter does. Who presses elsewhere may only have searched, unless they typed a whole name. */
  const finish: typeof onClose = (direction, by = 'keyboard') => {
    const { typed, lit } = soughtIn(list.current)
    // The list says that nothing matches, which would go with it.
    if (typed && by === 'keyboard' && !lit) return
    const named = typed && by === 'pointer' ? read(typed) : { value: typed && lit }
    if ('value' in named && options.some((option) => option.value === named.value)) pick(named.value, direction, by)
    else onClose(direction, by)
  }
  useImperativeHandle(finishRef, () => finish)
  return (
    <OptionList
      listRef={list}
      ariaLabel={label}
      value={start}
      firstQuery={seed ?? ''}
      options={options.map((option) => option.value)}
      getLabel={(option) => labels.get(option) ?? option}
      onPick={(option) => pick(option, 'down')}
    />
  )
}
