import type { SearchScope } from '@quendal/data-table/rules/search/search-fields'
import { cn } from '@quendal/design-system/cn'
import { Button } from '@quendal/design-system/control-button'
import { SearchField } from '@quendal/design-system/fields/field'
import { XGlyph } from '@quendal/icons/glyphs'
import { isImeKey } from '@quendal/kit/keys'
import { type FocusEvent, type KeyboardEvent, useRef, useState } from 'react'
import { useTypedText } from './use-typed-text'

interface TableSearchBoxProps {
  value: string
  onChange(text: string): void
  /** The kind of field that is searched. */
  scope?: string
  onScopeChange?(id: string): void
  scopes: readonly Pick<SearchScope, 'id' | 'label'>[]
  placeholder?: string
}

/** A placeholder such as "Search orders…" also names the field. */
export const searchFieldName = (placeholder: string): string => placeholder.replace(/[\s.…]+$/, '') || 'Search table'

/** The search of a table. While somebody types, it also offers to look into one kind of field alone. */
export function TableSearchBox(props: TableSearchBoxProps) {
  const { value, onChange, scope, onScopeChange, scopes, placeholder = 'Search…' } = props
  const [isExpanded, setIsExpanded] = useState(false)
  const [text, type] = useTypedText(value, onChange)
  const field = useRef<HTMLInputElement>(null)

  const collapse = ({ currentTarget, relatedTarget }: FocusEvent) => {
    if (!currentTarget.contains(relatedTarget)) setIsExpanded(false)
  }
  const leave = (event: KeyboardEvent) => {
    if (event.key !== 'Escape' || isImeKey(event)) return
    // Only this box is left, not the dialog around.
    event.stopPropagation()
    event.preventDefault()
    if (document.activeElement instanceof HTMLElement) document.activeElement.blur()
    setIsExpanded(false)
  }
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: it hears what its field and buttons tell.
    <div
      data-orvek-table-search=""
      data-orvek-table-search-expanded={isExpanded ? '' : undefined}
      className="relative h-(--orvek-control-size) w-full min-w-0"
      onFocus={() => setIsExpanded(true)}
      onBlur={collapse}
      onKeyDown={leave}
    >
      <div
        className={cn(
          'absolute start-0 top-1/2 min-w-full -translate-y-1/2',
          isExpanded && 'z-20 rounded-md bg-background sm:w-[min(30rem,calc(100vw-4rem))]',
        )}
      >
        <SearchField
          ref={field}
          width="full"
          placeholder={placeholder}
          aria-label={searchFieldName(placeholder)}
          value={text}
          onChange={({ currentTarget }) => type(currentTarget.value)}
          end={
            (text || isExpanded) && (
              <span className="flex min-w-0 items-center gap-1">
                {isExpanded && scopes.length > 0 && (
                  // biome-ignore lint/a11y/useSemanticElements: a fieldset can't stand in a label.
                  <span
                    role="group"
                    aria-label="Search fields"
                    className="flex min-w-0 items-center gap-0.5 overflow-x-auto [scrollbar-width:none]"
                  >
                    {scopes.map(({ id, label }) => (
                      <Button
                        key={id}
                        variant="quiet"
                        size="xs"
                        pressed={id === scope}
                        className="shrink-0"
                        // The press leaves the keyboard in the field.
                        onMouseDown={(event) => event.preventDefault()}
                        onClick={() => onScopeChange?.(id)}
                      >
                        {label}
                      </Button>
                    ))}
                  </span>
                )}
                {text && (
                  <Button
                    variant="quiet"
                    placement="cell-glyph"
                    icon={<XGlyph />}
                    aria-label="Clear search"
                    title="Clear search"
                    onClick={() => {
                      type('')
                      field.current?.focus()
                    }}
                  />
                )}
              </span>
            )
          }
        />
      </div>
    </div>
  )
}
