/*
 * Shows a controlled text field for page ranges with one line of feedback below it. The text is
 * parsed anew when it or the page count changes, and that result drives the hint, the invalid mark
 * and whether Enter submits. On typing, the new text is parsed at once and handed to the parent
 * along with its result; the parent must pass the text back as the value.
 */
import { cn } from '@quendal/design-system/cn'
import { Input } from '@quendal/design-system/control-input'
import { isImeKey } from '@quendal/kit/keys'
import { useId, useMemo } from 'react'
import { formatPageRanges, type PageRangeParse, parsePageRanges } from './page-ranges'

export interface PageRangeInputProps {
  value: string
  /**
   * The parse belongs to the new text, not to the value still shown.
   */
  onChange(value: string, parse: PageRangeParse): void
  /** How many pages the file has. */
  pageCount: number
  placeholder?: string
  disabled?: boolean
  className?: string
  /** Enter was pressed on a list that is understood. */
  onSubmit?(parse: PageRangeParse): void
  id?: string
  'aria-label'?: string
}

const pageWords = (count: number) => (count === 1 ? '1 page' : `${count} pages`)

/**
 * The order matters: an uncounted file gives no hint, a blank text gives the page count, and the
 * first issue goes before the summary. “3, 1-2, 5” of 10 pages gives “4 pages: 1-3, 5”.
 */
function hintOf({ empty, issues, pages }: PageRangeParse, pageCount: number): string {
  // The file is still loading.
  if (!Number.isFinite(pageCount)) return ''
  if (empty) return pageWords(pageCount)
  return issues[0]?.hint ?? `${pageWords(pages.length)}: ${formatPageRanges(pages)}`
}

/** A field for pages, which says below what it understood or the first thing that is wrong. */
export function PageRangeInput({
  value,
  onChange,
  pageCount,
  placeholder = 'e.g. 1-3, 5, 8-',
  disabled,
  className,
  onSubmit,
  id,
  'aria-label': name = 'Page range',
}: PageRangeInputProps) {
  // Hooks must run on every render, so an id is made even where one is given. The hint's id is
  // built on it.
  const ownId = useId()
  const fieldId = id ?? ownId
  const parse = useMemo(() => parsePageRanges(value, pageCount), [value, pageCount])
  const hasIssue = parse.issues.length > 0
  const hint = hintOf(parse, pageCount)
  return (
    <div data-orvek-page-range-input="" className={cn('flex min-w-0 flex-col gap-1', className)}>
      <Input
        id={fieldId}
        value={value}
        placeholder={placeholder}
        disabled={disabled}
        autoComplete="off"
        spellCheck={false}
        inputMode="text"
        aria-label={name}
        aria-invalid={hasIssue || undefined}
        aria-describedby={`${fieldId}-hint`}
        onChange={({ currentTarget: { value: text } }) => onChange(text, parsePageRanges(text, pageCount))}
        onKeyDown={(event) => {
          // An Enter that confirms an input method's word must not submit.
          if (event.key === 'Enter' && !isImeKey(event) && parse.valid) onSubmit?.(parse)
        }}
      />
      <p
        id={`${fieldId}-hint`}
        role={hasIssue ? 'alert' : 'status'}
        data-state={hint === '' || parse.empty ? 'idle' : hasIssue ? 'issue' : 'ok'}
        title={hint}
        className={cn(
          'min-h-[1lh] truncate text-footnote',
          hasIssue ? 'text-destructive-ink' : 'text-muted-foreground',
        )}
      >
        {hint}
      </p>
    </div>
  )
}
