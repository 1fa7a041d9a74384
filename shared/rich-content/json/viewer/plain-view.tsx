import { cn } from '@quendal/design-system/cn'
import { nullIfThrown } from '@quendal/kit/null-if-thrown'
import { jsonTextOf } from '../../source/json-text/format/value-text'
import { JSON_MONO_CLASS } from './mono'
import { DEFAULT_MAX_HEIGHT, type OrvekJsonProps } from './props'
import { VIEWER_BOX_CLASS } from './skeleton'

/** Shows the text alone, where the viewer's own code is missing or has failed. */
export function JsonPlainView({ value, text, label, maxHeight = DEFAULT_MAX_HEIGHT, className }: OrvekJsonProps) {
  return (
    <div data-orvek-json="" data-fallback="" className={cn(VIEWER_BOX_CLASS, className)}>
      <div className="flex h-7 items-center gap-2 border-border border-b px-2 text-footnote">
        {label && <span className="max-w-56 truncate">{label}</span>}
        <span className="text-muted-foreground">Plain text view</span>
      </div>
      <pre
        data-kind-source="explicit"
        // biome-ignore lint/a11y/noNoninteractiveTabindex: the keyboard scrolls it.
        tabIndex={0}
        style={{ maxHeight }}
        className={cn(
          'overflow-auto whitespace-pre-wrap bg-background px-3 py-2 text-foreground [overflow-wrap:anywhere]',
          JSON_MONO_CLASS,
        )}
      >
        {text ?? plainText(value)}
      </pre>
    </div>
  )
}

/** What the engine can't write, as it is too deep or holds itself, stands on one line. */
const plainText = (value: unknown) =>
  value === undefined ? '' : (nullIfThrown(() => JSON.stringify(value, null, 2)) ?? jsonTextOf(value))
