import type { DataAttributes } from '@quendal/design-system/attributes'
import { cn } from '@quendal/design-system/cn'
import {
  Select,
  SelectContent,
  SelectGroup,
  SelectItem,
  SelectLabel,
  SelectTrigger,
  SelectValue,
} from '@quendal/design-system/select'
import { foldAccents } from '@quendal/kit/fold-accents'
import { useState } from 'react'
import { PickOrAdd } from '../pick-or-add'

export interface PickOption {
  readonly value: string
  readonly label: string
  readonly group?: string
}

export interface PickOneProps {
  value: string
  onChange(value: string): void
  options: readonly PickOption[]
  /** The control's name. */
  label: string
  placeholder?: string
  id?: string
  className?: string
  disabled?: boolean
  attrs?: DataAttributes
  /** The options are searched elsewhere. */
  onSearch?(text: string): void
  /** Never with a search field. */
  plain?: boolean
}

const MOST_WITHOUT_SEARCH = 7

const attributesOf = ({ value, group }: PickOption) => ({
  'data-pick-value': value,
  ...(group && { 'data-pick-group': group }),
})

function SearchedPick({
  value,
  onChange,
  options,
  label,
  placeholder = '',
  id,
  disabled,
  attrs,
  onSearch,
  className,
}: PickOneProps) {
  const [open, setOpen] = useState(false)
  const [search, setSearch] = useState('')
  const searchFor = (text: string) => {
    setSearch(text)
    onSearch?.(text)
  }
  const changeOpen = (next: boolean) => {
    setOpen(next)
    if (!next && search) searchFor('')
  }
  const sought = foldAccents(search.trim())
  const listed = onSearch ? options : options.filter((option) => foldAccents(option.label).includes(sought))
  return (
    <span data-records-pick-one="search" data-pick-value={value} {...attrs} className={className}>
      <PickOrAdd
        triggerSize="compact"
        triggerLabel={label}
        triggerText={options.find((option) => option.value === value)?.label ?? placeholder}
        triggerId={id}
        disabled={disabled}
        open={open}
        onOpenChange={changeOpen}
        search={search}
        onSearch={searchFor}
        items={listed.map((option) => ({
          id: option.value,
          label: option.label,
          detail: option.group,
          picked: option.value === value,
          attrs: attributesOf(option),
        }))}
        onPick={(picked) => {
          onChange(picked)
          changeOpen(false)
        }}
        empty={<p className="px-3 py-2 text-callout text-muted-foreground">No match</p>}
      />
    </span>
  )
}

const rowsOf = (options: readonly PickOption[]) =>
  options.map((option) => (
    <SelectItem key={option.value} value={option.value} {...attributesOf(option)}>
      {option.label}
    </SelectItem>
  ))

/** A choice of one, with a search field where there is much to choose from. */
export function PickOne(props: PickOneProps) {
  const { value, onChange, options, label, placeholder, id, className, disabled, attrs, onSearch, plain } = props
  if (!plain && (onSearch || options.length > MOST_WITHOUT_SEARCH)) return <SearchedPick {...props} />
  const groups = Map.groupBy(options, ({ group }) => group)
  return (
    <Select value={value} onValueChange={onChange} disabled={disabled}>
      <SelectTrigger
        id={id}
        size="sm"
        aria-label={label}
        data-records-pick-one="list"
        data-pick-value={value}
        {...attrs}
        className={cn('w-auto max-w-full', className)}
      >
        <SelectValue placeholder={placeholder} />
      </SelectTrigger>
      <SelectContent>
        {[...groups].map(([group, members]) =>
          group ? (
            <SelectGroup key={group}>
              <SelectLabel>{group}</SelectLabel>
              {rowsOf(members)}
            </SelectGroup>
          ) : (
            rowsOf(members)
          ),
        )}
      </SelectContent>
    </Select>
  )
}
