import { sideBySide } from '@quendal/kit/text-direction'
import type { FieldChange } from './field-changes'

const ARROW = ' → '

function tipOf({ label, before, same, full }: FieldChange): string {
  return before && !same
    ? sideBySide([label, sideBySide([before.full, full], ARROW)], ': ')
    : sideBySide([label, full], ARROW)
}

export function FieldChangeList({ changes }: { changes: readonly FieldChange[] }) {
  if (changes.length === 0) {
    return <p className="text-callout text-muted-foreground">Sets no fields — nothing would change.</p>
  }
  return (
    <ul className="flex min-w-0 flex-col gap-0.5 text-callout">
      {changes.map((change) => (
        <li key={change.key} data-change-key={change.key} title={tipOf(change)} className="wrap-anywhere min-w-0">
          {/* Among Arabic words, "100 → 200" would be read as "200 → 100". */}
          <span dir="auto" className="text-muted-foreground">
            {change.label}
          </span>{' '}
          {change.before && !change.same && (
            <del dir="auto" className="text-muted-foreground">
              {change.before.value}
            </del>
          )}
          <span aria-hidden className="text-muted-foreground">
            {ARROW}
          </span>
          <span dir="auto" className={change.clears ? 'text-muted-foreground italic' : undefined}>
            {change.value}
          </span>
          {change.same && <span className="text-muted-foreground"> (no change)</span>}
        </li>
      ))}
    </ul>
  )
}
