/*
 * Holds the choices for one print and starts it, while the frame around it decides where the parts
 * go. Format and values live in state that begins with the printer's defaults, and the rows shown
 * follow from the chosen format. Pressing a button runs the printer inside untilShown, then
 * reports the result and closes the frame. The frame may be closed before that has ended, so what
 * happens afterwards depends on whether this opening is still there.
 */
import { Button } from '@quendal/design-system/control-button'
import { useIsGone } from '@quendal/design-system/layers/is-gone'
import { Tile } from '@quendal/design-system/tile'
import { PrinterGlyph, SlidersHorizontalGlyph } from '@quendal/icons/glyphs'
import { type ReactNode, useId, useState } from 'react'
import { untilShown } from '../page/print-host'
import { defaultSettingValues, type Printer, type SettingValues, settingsForVariant } from './printer'
import { SettingRow } from './setting-row'

/** What the options' frame is given: a dialog, or on phones a sheet. */
export interface PrintOptionsDialogProps<Data, Result = unknown> {
  readonly printer: Printer<Data, Result>
  /** What is to be printed. */
  readonly data: Data
  readonly open: boolean
  onOpenChange(open: boolean): void
  /**
   * Called after a print that succeeded, before the options close, and not after a failure.
   */
  onPrinted?(result: Result): void
}

interface PrintOptionsProps<Data, Result>
  extends Pick<PrintOptionsDialogProps<Data, Result>, 'printer' | 'data' | 'onPrinted'> {
  /**
   * Called when a print has ended, whether it succeeded or failed, unless the options are already
   * gone.
   */
  onClose(): void
  /** Puts the two parts where its frame has them. */
  draw(options: ReactNode, buttons: ReactNode): ReactNode
}

const CAPTION_CLASS = 'mb-2 flex items-center gap-1.5 font-medium text-muted-foreground text-sm'

/** What a person can choose before printing. Mounted for one opening. */
export function PrintOptions<Data, Result>({
  printer,
  data,
  onClose,
  onPrinted,
  draw,
}: PrintOptionsProps<Data, Result>) {
  const { variants } = printer
  // Empty when the printer has no formats. Such a printer is later given undefined instead of an
  // empty id.
  const [variantId, setVariantId] = useState(variants[0]?.id ?? '')
  // Holds the defaults of all settings, also of those that the chosen format hides. Print
  // therefore passes on hidden values too, and a value survives a change to another format and
  // back.
  const [values, setValues] = useState<SettingValues>(() => defaultSettingValues(printer))
  const [busy, setBusy] = useState(false)
  const captionId = useId()
  const shownSettings = settingsForVariant(printer, variantId)
  // Read through current after the wait, because a plain value would stay as it was when the print
  // began.
  const isClosed = useIsGone()

  /** A failure is told by the button that was pressed, also once it has gone with its screen. */
  async function print(variant: string | undefined, settings: SettingValues): Promise<void> {
    setBusy(true)
    try {
      // The second function lets untilShown ask, while the print is being prepared, whether the
      // options have been closed.
      const result = await untilShown(
        () => printer.print(data, variant, settings),
        () => isClosed.current,
      )
      // Skipped when the print throws. There is no catch here, so the failure goes on to the
      // button, whose handler returns this promise.
      onPrinted?.(result)
    } finally {
      // Also after a failure, as the buttons would otherwise stay disabled if the frame kept the
      // form mounted.
      setBusy(false)
      // By now the options may be open once more.
      if (!isClosed.current) onClose()
    }
  }

  // The first button prints what was chosen, the second ignores it: it passes no format and
  // freshly made defaults. The second appears only where there are formats, and both are disabled
  // while a print is under way.
  return draw(
    <div className="flex flex-col gap-4">
      {variants.length > 0 && (
        <section aria-labelledby={`${captionId}-formats`}>
          <h3 id={`${captionId}-formats`} className={CAPTION_CLASS}>
            Print format
          </h3>
          <div className="flex flex-col gap-1.5">
            {variants.map(({ id, label, description }) => (
              <Tile
                key={id}
                title={label}
                line={description}
                wrapTitle
                selected={id === variantId}
                onClick={() => setVariantId(id)}
              />
            ))}
          </div>
        </section>
      )}
      {shownSettings.length > 0 && (
        <section aria-labelledby={`${captionId}-options`}>
          <h3 id={`${captionId}-options`} className={CAPTION_CLASS}>
            <SlidersHorizontalGlyph className="size-4" />
            Options
          </h3>
          <div className="flex flex-col gap-1">
            {shownSettings.map((setting) => (
              <SettingRow
                key={setting.id}
                setting={setting}
                values={values}
                onChange={(changed) => setValues((before) => ({ ...before, ...changed }))}
              />
            ))}
          </div>
        </section>
      )}
    </div>,
    <div className="flex w-full flex-col gap-2">
      <Button
        variant="primary"
        width="full"
        icon={<PrinterGlyph />}
        disabled={busy}
        onClick={() => print(variantId || undefined, values)}
      >
        {busy ? 'Opening print view...' : 'Print / Save PDF'}
      </Button>
      {variants.length > 0 && (
        <Button
          variant="quiet"
          width="full"
          disabled={busy}
          onClick={() => print(undefined, defaultSettingValues(printer))}
        >
          Print with defaults
        </Button>
      )}
    </div>,
  )
}
