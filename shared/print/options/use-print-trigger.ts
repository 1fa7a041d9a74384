import { useCallback, useState } from 'react'
import { untilShown } from '../page/print-host'
import type { Printer } from './printer'

export interface PrintTrigger {
  readonly open: boolean
  setOpen(open: boolean): void
  /** For a print button. Without options to choose it prints at once, and the button is busy until the page is shown. */
  triggerPrint(): Promise<void> | undefined
}

/** The state between a print button and its `PrintOptionsDialog`. */
export function usePrintTrigger<Data, Result>(
  printer: Printer<Data, Result> | null | undefined,
  data: Data,
  onPrinted?: (result: Result) => void,
): PrintTrigger {
  const [open, setOpen] = useState(false)
  const triggerPrint = useCallback(() => {
    if (!printer) return undefined
    const hasOptions = printer.variants.length > 0 || (printer.settings?.length ?? 0) > 0
    if (!hasOptions) return untilShown(() => printer.print(data)).then(onPrinted)
    setOpen(true)
    return undefined
  }, [printer, data, onPrinted])
  return { open, setOpen, triggerPrint }
}
