import type { ValueEditorProps } from '@quendal/data-table/table/editing/editor-props'
import { focusAtEnd } from '@quendal/data-table/table/editing/focus-at-end'
import { OptionList } from '@quendal/design-system/option-combobox/option-list'
import { cellText } from '@quendal/design-system/rows/cell-text'
import { useLayoutEffect, useRef } from 'react'

/** The choices, of which the typed letters leave those that match. */
export function SelectValueEditor({ value, options, seed, label, onCommit, onClose }: ValueEditorProps) {
  const list = useRef<HTMLDivElement>(null)
  useLayoutEffect(() => focusAtEnd(list.current?.querySelector('input')), [])
  const start = cellText(value)
  const labels = new Map(options.map((option) => [option.value, option.label]))
  return (
    <OptionList
      listRef={list}
      ariaLabel={label}
      value={start}
      firstQuery={seed ?? ''}
      options={options.map((option) => option.value)}
      getLabel={(option) => labels.get(option) ?? option}
      onPick={(option) => {
        if (option === start || onCommit(option) === undefined) onClose('down')
      }}
    />
  )
}
