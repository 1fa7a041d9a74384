import { Button } from '@quendal/design-system/control-button'
import type { DiagramSpec } from '@quendal/rich-content/figures/diagram-spec'
import { RichContentInline } from '@quendal/rich-content/rich-content/rich-content-inline'
import { useId, useMemo, useState } from 'react'
import { outlineOf } from './read-artifact'

/** A diagram's boxes with all that is written about them, for those who would rather read. */
export function DiagramOutline({ diagram }: { readonly diagram: DiagramSpec }) {
  const [isOpen, setOpen] = useState(false)
  const listId = useId()
  const entries = useMemo(() => outlineOf(diagram), [diagram])
  if (entries.length === 0) return null
  return (
    <div className="mt-2">
      <Button variant="quiet" aria-expanded={isOpen} aria-controls={listId} onClick={() => setOpen(!isOpen)}>
        Outline
      </Button>
      <ul id={listId} hidden={!isOpen} className="mt-1 divide-y rounded-lg border bg-card px-3">
        {isOpen &&
          entries.map(({ label, notes }, index) => (
            // biome-ignore lint/suspicious/noArrayIndexKey: Entries have no other identity, and no state.
            <li key={index} className="py-2" dir="auto">
              <RichContentInline source={label} className="text-headline" />
              {[...new Set(notes)].map((note) => (
                <div key={note} className="text-callout text-muted-foreground">
                  <RichContentInline source={note} />
                </div>
              ))}
            </li>
          ))}
      </ul>
    </div>
  )
}
