import type { FieldChange } from './field-changes'

function tipOf({ label, before, same, full }: FieldChange): string {
  return before && !same ? `${label}: ${before.full} → ${full}` : `${label} → ${full}`
}

export function FieldChangeList({ changes }: { changes: readonly FieldChange[] }) {
  if (changes.length === 0) {
    return <p className="text-callout text-muted-foreground">Sets no fields — nothing would change.</p>
  }
  return (
    <ul className="flex min-w-0 flex-col gap-0.5 text-callout">
      {changes.map((change) => (
        <li key={change.key} data-change-key={change.key} title={tipOf(change)} className="wrap-anywhere min-w-0">
          <span className="text-muted-foreground">{change.label}</span>{' '}
          {change.before && !change.same && <del className="text-muted-foreground">{change.before.value}</del>}
          <span aria-hidden className="text-muted-foreground">
            {' → '}
          </span>
          <span className={change.clears ? 'text-muted-foreground italic' : undefined}>{change.value}</span>
          {change.same && <span className="text-muted-foreground"> (no change)</span>}
        </li>
      ))}
    </ul>
  )
}
