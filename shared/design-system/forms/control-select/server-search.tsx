import { clientLazy } from '@quendal/kit/lazy'

/** For options that a server finds. */
export interface ServerSearch {
  onQueryChange(query: string): void
  onOpenChange?(open: boolean): void
  readonly searching?: boolean
  readonly error?: string | null
  /** A remark above the list, such as that there are more. */
  readonly note?: string | null
}

function PlainError({ children }: { children?: string }) {
  return <p className="text-destructive-ink">{children}</p>
}

// Most searches never fail.
const LazyErrorBox = clientLazy<{ className?: string; operation: string; origin: string; children: string }>(
  async () => (await import('@quendal/design-system/errors/error-box')).ErrorBox,
  { placeholder: PlainError },
)

/** What a server's search has to say above its list. */
export function PickerServerSearch({ error, note }: Pick<ServerSearch, 'error' | 'note'>) {
  if (!error && !note) return null
  return (
    <div className="px-2 py-1 text-footnote">
      {error ? (
        <LazyErrorBox
          className="text-destructive-ink"
          operation="Search the list"
          origin="design-system/PickerServerSearch"
        >
          {error}
        </LazyErrorBox>
      ) : (
        <p className="text-muted-foreground">{note}</p>
      )}
    </div>
  )
}
