import { ANY_CHOICE, NOT_EMPTY_CHOICE } from '@quendal/data-table/rules/filters/column-filter'
import { choiceOf, chosenIn, toggled } from '@quendal/data-table/rules/filters/edit-filters'
import {
  Command,
  CommandEmpty,
  CommandGroup,
  CommandInput,
  CommandItem,
  CommandList,
} from '@quendal/design-system/command'
import { useDrawnRows } from '@quendal/design-system/control-select/drawn-rows'
import { foldAccents } from '@quendal/kit/fold-accents'
import { valueToSearch } from '@quendal/kit/format'
import { inQuotes } from '@quendal/kit/text-direction'
import { useState } from 'react'
import { ChosenMark, EditorSection } from './editor-parts'
import type { FilterEditorProps } from './editor-props'
import { FacetChip, withoutCount } from './facet-chip'
import { TextModeButtons } from './text-filter'

/** Chooses among the column's options, however many there are: only those near the view are drawn. */
export function ChoiceFilter(props: FilterEditorProps) {
  const { value, onChange, options = [], single, allowCustom, allowNullModes, valueClass } = props
  const [sought, setSought] = useState('')
  const needle = foldAccents(sought).trim()
  const shown = options.filter((option) =>
    [option.label, valueToSearch(option.value)].some((text) => foldAccents(text).includes(needle)),
  )
  const drawn = useDrawnRows(shown.length)
  const chosen = chosenIn(value)
  const isChosen = new Set(chosen)
  const all = options.flatMap((option) => (option.value === NOT_EMPTY_CHOICE ? [] : [option.value]))
  const custom =
    allowCustom && sought.trim() && !options.some((option) => option.value === sought.trim()) && sought.trim()

  const choose = (picked: string) => {
    if (!single) onChange(choiceOf(toggled(chosen, picked)))
    else if (isChosen.has(picked)) onChange(undefined)
    else onChange({ kind: 'select', value: picked, ...(picked === '' && { values: [''] }) })
  }
  return (
    <>
      {allowNullModes && (
        <TextModeButtons onlyStates allowNullModes value={value} onChange={onChange} aria-label="Blank checks" />
      )}
      <EditorSection
        heading={chosen.length > 1 ? `Filter (any of ${chosen.length})` : 'Filter'}
        onClear={chosen.length > 0 ? () => onChange(undefined) : undefined}
      >
        <Command look="panel" shouldFilter={false} className="h-auto rounded-md border">
          <CommandInput
            height="sm"
            data-orvek-filter-autofocus=""
            placeholder="Search options…"
            value={sought}
            onValueChange={setSought}
          />
          {/* In a low window the list gives way, so that it alone scrolls, and not the panel around it. */}
          <CommandList className="max-h-[clamp(6rem,100dvh-13rem,15rem)]">
            <CommandEmpty>No matches</CommandEmpty>
            <CommandGroup>
              {custom && (
                <CommandItem dense value={`use ${custom}`} onSelect={() => choose(custom)}>
                  Use {inQuotes(custom)}
                </CommandItem>
              )}
              {!needle && (
                <CommandItem
                  dense
                  value={ANY_CHOICE}
                  // To choose none of no options would hide every row.
                  onSelect={() => onChange(single || all.length === 0 ? undefined : choiceOf(all))}
                >
                  <ChosenMark
                    single={single}
                    isChosen={single ? chosen.length === 0 : all.every((option) => isChosen.has(option))}
                  />
                  All
                </CommandItem>
              )}
              {shown.slice(0, drawn.count).map((option) => {
                const chipClass = valueClass?.(option.value, withoutCount(option.label))
                return (
                  <CommandItem
                    key={option.value}
                    dense
                    // The option's own value may be nothing but blanks.
                    value={`option ${option.value}`}
                    title={option.label}
                    data-orvek-filter-option={option.value}
                    onSelect={() => choose(option.value)}
                  >
                    <ChosenMark single={single} isChosen={isChosen.has(option.value)} />
                    {chipClass ? <FacetChip label={option.label} className={chipClass} /> : option.label}
                  </CommandItem>
                )
              })}
            </CommandGroup>
            {drawn.end}
          </CommandList>
        </Command>
      </EditorSection>
    </>
  )
}
