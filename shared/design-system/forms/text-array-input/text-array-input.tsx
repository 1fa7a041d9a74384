import { cn } from '@quendal/design-system/cn'
import { Button } from '@quendal/design-system/control-button'
import { Input } from '@quendal/design-system/control-input'
import { CopiedCheck, useCopyFlash } from '@quendal/design-system/copy-flash'
import { useNextFocus } from '@quendal/design-system/next-focus'
import { CopyGlyph, XGlyph } from '@quendal/icons/glyphs'
import { copyWithNotice } from '@quendal/kit/clipboard'
import { isImeKey } from '@quendal/kit/keys'
import { type RefObject, useRef, useState } from 'react'
import { splitItems } from './items'

export interface TextArrayInputProps {
  value?: readonly string[]
  onChange?(value: string[]): void
  placeholder?: string
  className?: string
  chipClassName?: string
  /** Keeps only the first of equal items. */
  uniqueFilter?: boolean
  showCopyIcon?: boolean
  /** The items are web addresses. */
  shouldCleanUrl?: boolean
  /** -1 keeps the small buttons out of the way of Tab. */
  auxiliaryControlsTabIndex?: number
  'aria-label'?: string
}

const COPIED_MS = 2000

/** A list of short texts, typed one after another. */
export function TextArrayInput({
  value,
  onChange,
  placeholder = 'Add items (press Enter)',
  className,
  chipClassName = 'bg-primary text-primary-foreground',
  uniqueFilter = true,
  showCopyIcon = true,
  shouldCleanUrl = false,
  auxiliaryControlsTabIndex,
  'aria-label': name = placeholder,
}: TextArrayInputProps) {
  const [own, setOwn] = useState<readonly string[]>([])
  const [entry, setEntry] = useState('')
  const { copied, copies, flash } = useCopyFlash(COPIED_MS)
  const input = useRef<HTMLInputElement>(null)
  const items = value ?? own

  function change(next: readonly string[]): void {
    const list = uniqueFilter ? [...new Set(next)] : [...next]
    if (onChange) onChange(list)
    else setOwn(list)
  }
  function add(text: string): void {
    if (text.trim() === '') return
    change([...items, ...splitItems(text, shouldCleanUrl)])
    setEntry('')
  }

  const counts = new Map<string, number>()
  return (
    <div className={cn('grid min-w-0 gap-2', className)}>
      <form
        className="relative"
        onSubmit={(event) => {
          event.preventDefault()
          // A form around this one would be sent too.
          event.stopPropagation()
          add(entry)
        }}
      >
        <Input
          ref={input}
          value={entry}
          width="full"
          adornment="end"
          placeholder={placeholder}
          aria-label={name}
          onChange={(event) => setEntry(event.currentTarget.value)}
          onKeyDown={(event) => {
            if (event.key !== 'Enter' || isImeKey(event)) return
            event.preventDefault()
            add(entry)
          }}
          // Whoever saves the form next means this text too; whoever only looks into another window goes on typing it.
          onBlur={() => document.hasFocus() && add(entry)}
          onPaste={(event) => {
            // The field would drop the line breaks, and run a column together.
            const pasted = event.clipboardData.getData('text/plain')
            if (!/[\r\n]/.test(pasted)) return
            event.preventDefault()
            const { selectionStart, selectionEnd } = event.currentTarget
            add(entry.slice(0, selectionStart ?? entry.length) + pasted + entry.slice(selectionEnd ?? entry.length))
          }}
        />
        {showCopyIcon && items.length > 0 && (
          <Button
            variant="quiet"
            size="xs"
            icon={copied ? <CopiedCheck copies={copies} className="text-success" /> : <CopyGlyph />}
            aria-label="Copy values"
            tabIndex={auxiliaryControlsTabIndex}
            className="absolute end-1 top-1/2 -translate-y-1/2"
            onClick={async () => {
              if (await copyWithNotice(items.join(', '), 'Copied')) flash()
            }}
          />
        )}
      </form>
      <ul className="flex min-w-0 flex-wrap gap-2 text-footnote">
        {items.length === 0 && <li className="rounded-full bg-muted px-2.5 py-1 text-muted-foreground">None Added</li>}
        {items.map((item, place) => {
          const count = counts.get(item) ?? 0
          counts.set(item, count + 1)
          return (
            <Item
              key={`${item} ${count}`}
              text={item}
              className={chipClassName}
              tabIndex={auxiliaryControlsTabIndex}
              field={input}
              onRemove={() => change(items.toSpliced(place, 1))}
            />
          )
        })}
      </ul>
    </div>
  )
}

interface ItemProps {
  text: string
  className: string
  tabIndex: number | undefined
  field: RefObject<HTMLInputElement | null>
  onRemove(): void
}

function Item({ text, className, tabIndex, field, onRemove }: ItemProps) {
  const item = useRef<HTMLLIElement>(null)
  useNextFocus(item, '[data-text-item]', field)
  return (
    <li
      ref={item}
      data-text-item=""
      className={cn('flex max-w-full items-center gap-1 rounded-full py-1 ps-2.5 pe-1', className)}
    >
      <span title={text} className="truncate">
        {text}
      </span>
      <button
        type="button"
        aria-label={`Remove ${text}`}
        tabIndex={tabIndex}
        className="focus-ring relative grid size-4 shrink-0 cursor-pointer place-items-center rounded-full after:absolute after:-inset-1"
        onClick={(event) => {
          event.stopPropagation()
          onRemove()
        }}
      >
        <XGlyph className="size-3.5" />
      </button>
    </li>
  )
}
