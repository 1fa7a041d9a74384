import { cn } from '@quendal/design-system/cn'
import { Button } from '@quendal/design-system/control-button'
import { Input } from '@quendal/design-system/control-input'
import { useLatestRef } from '@quendal/design-system/layers/latest-ref'
import { SearchGlyph, XGlyph } from '@quendal/icons/glyphs'
import { isImeKey } from '@quendal/kit/keys'
import { useEffect, useRef, useState } from 'react'
import { ESC_CLEARS_ATTR, useClearOnEscape } from './clear-on-escape'

export interface SearchInputProps {
  value?: string
  defaultValue?: string
  onValueChange?(value: string): void
  /** Hears the text after a pause in typing, and at once when it is sent off or cleared. */
  onSearch?(value: string): void
  placeholder?: string
  loading?: boolean
  /** In milliseconds. */
  debounceTime?: number
  showClearButton?: boolean
  showSubmitButton?: boolean
  autoFocus?: boolean
  disabled?: boolean
  className?: string
  inputClassName?: string
  buttonClassName?: string
  touchBox?: boolean
  'aria-label'?: string
}

export function SearchInput({
  value,
  defaultValue = '',
  onValueChange,
  onSearch,
  placeholder = 'Search...',
  loading = false,
  debounceTime = 300,
  showClearButton = true,
  showSubmitButton = false,
  autoFocus = false,
  disabled = false,
  className,
  inputClassName,
  buttonClassName,
  touchBox,
  'aria-label': name = 'Search',
}: SearchInputProps) {
  const [own, setOwn] = useState(defaultValue)
  const text = value ?? own
  const input = useRef<HTMLInputElement>(null)
  const latestSearch = useLatestRef(onSearch)
  const hasClear = showClearButton && text.trim() !== ''
  useClearOnEscape()

  const heard = useRef({ text, debounceTime })
  useEffect(() => {
    if (heard.current.text === text && heard.current.debounceTime === debounceTime) return
    heard.current = { text, debounceTime }
    const timer = setTimeout(() => latestSearch.current?.(text), debounceTime)
    return () => clearTimeout(timer)
  }, [text, debounceTime, latestSearch])

  // biome-ignore lint/correctness/useExhaustiveDependencies: only when the field is first shown.
  useEffect(() => {
    if (autoFocus) input.current?.focus()
  }, [])

  function change(next: string): void {
    if (value === undefined) setOwn(next)
    onValueChange?.(next)
  }

  return (
    <form
      className={cn('flex min-w-0 items-center gap-2', className)}
      onSubmit={(event) => {
        event.preventDefault()
        // A form around this one would be sent too.
        event.stopPropagation()
        onSearch?.(text)
      }}
    >
      <div className="relative min-w-0 flex-1">
        <SearchGlyph
          aria-hidden
          className="pointer-events-none absolute start-2 top-1/2 z-1 size-4 -translate-y-1/2 text-muted-foreground"
        />
        <Input
          ref={input}
          type="search"
          {...{ [ESC_CLEARS_ATTR]: '' }}
          value={text}
          placeholder={placeholder}
          disabled={disabled}
          aria-label={name}
          touchBox={touchBox}
          adornment={hasClear ? 'both' : 'start'}
          width="full"
          className={inputClassName}
          onChange={(event) => change(event.currentTarget.value)}
          onKeyDown={(event) => {
            if (event.key !== 'Enter' || isImeKey(event)) return
            // Within another form the engine would load the page anew.
            event.preventDefault()
            onSearch?.(text)
          }}
        />
        {hasClear && (
          <Button
            variant="quiet"
            size="xs"
            icon={<XGlyph />}
            aria-label="Clear search"
            disabled={disabled}
            className={cn('absolute end-1 top-1/2 -translate-y-1/2', buttonClassName)}
            onClick={() => {
              change('')
              onSearch?.('')
              input.current?.focus()
            }}
          />
        )}
      </div>
      {showSubmitButton && (
        <Button
          variant="primary"
          icon={<SearchGlyph />}
          aria-label="Submit search"
          busy={loading}
          disabled={disabled}
          // Switched off for good, the button would drop the keyboard.
          aria-disabled={loading || undefined}
          className={buttonClassName}
          onClick={() => onSearch?.(text)}
        />
      )}
    </form>
  )
}
