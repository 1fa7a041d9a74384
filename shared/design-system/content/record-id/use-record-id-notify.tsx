import { cn } from '@quendal/design-system/cn'
import { Button } from '@quendal/design-system/control-button'
import { type TableNotify, useOrvekDataTableHost } from '@quendal/design-system/table-contexts'
import { type ReactNode, useMemo, useState } from 'react'

export interface RecordIdNotify {
  readonly notify: TableNotify
  /** To be drawn beside the id; nothing while there is nothing to say. */
  readonly notice: ReactNode
}

/** Says what became of a copy or an open: through the table around, else right here until it is dismissed. */
export function useRecordIdNotify(): RecordIdNotify {
  const { notify: ofTable } = useOrvekDataTableHost()
  const [told, setTold] = useState<{ text: string; failed: boolean }>()
  const own = useMemo((): TableNotify => {
    const tell =
      (failed: boolean): TableNotify['error'] =>
      (title, { description } = {}) =>
        setTold({ text: description ? `${title}. ${description}` : title, failed })
    return { success: tell(false), error: tell(true) }
  }, [])
  if (ofTable || !told) return { notify: ofTable ?? own, notice: null }
  return {
    notify: own,
    notice: (
      <span className={cn('flex basis-full items-center gap-1 text-footnote', told.failed && 'text-warning-ink')}>
        <span role={told.failed ? 'alert' : 'status'}>{told.text}</span>
        <Button variant="link" size="xs" aria-label="Dismiss notification" onClick={() => setTold(undefined)}>
          Dismiss
        </Button>
      </span>
    ),
  }
}
