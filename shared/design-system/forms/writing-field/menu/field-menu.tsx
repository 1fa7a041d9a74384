// What stands behind a field's More button. It loads when the field is first used.
import { focusedElement } from '@quendal/design-system/focus/focus-moves'
import { HostBoundary } from '@quendal/design-system/host-boundary'
import { Popover, PopoverContent, PopoverTrigger } from '@quendal/design-system/popover'
import { Tile } from '@quendal/design-system/tile'
import { type FieldMenuAddOnProps, warnMissingAddOn } from '@quendal/design-system/writing-add-ons'
import { CopyGlyph } from '@quendal/icons/glyphs'
import { copyWithNotice } from '@quendal/kit/clipboard'
import { type ComponentType, type ReactNode, useEffect } from 'react'
import { STAND_IN_UNCONFIGURED } from '../../../base/host-fallback'

export { PopoverTrigger as FieldMenuTrigger }

export interface FieldMenuRowRecord {
  readonly id: 'expand' | 'voice' | 'audio-settings' | 'clear'
  readonly icon: ReactNode
  readonly label: string
  readonly disabled?: boolean | undefined
  onSelect(): void
}

export interface FieldMenuPopoverProps extends Omit<FieldMenuAddOnProps, 'ownRows'> {
  open?: boolean
  onOpenChange?(open: boolean): void
  /** Opened by its keys, so it takes the keyboard, and gives it back to the field. */
  fromKeyboard: boolean
  returnFocus(): void
  rows: readonly FieldMenuRowRecord[]
  separatorAfterRows: boolean
  /** In place of everything else. */
  replaceBody?: ReactNode
  Menu?: ComponentType<FieldMenuAddOnProps> | undefined
  /** Whether the host's menu and Copy may show. */
  registry: boolean
  /** The trigger. */
  children?: ReactNode
}

export function FieldMenuPopover(props: FieldMenuPopoverProps) {
  const { open, onOpenChange, fromKeyboard, returnFocus, rows, replaceBody, Menu, registry, children } = props
  const ownRows = rows.length > 0 && (
    <>
      {rows.map(({ id, icon, label, disabled, onSelect }) => (
        <FieldMenuRow key={id} icon={icon} disabled={disabled} onClick={onSelect}>
          {label}
        </FieldMenuRow>
      ))}
      {props.separatorAfterRows && <hr className="my-1 h-px border-0 bg-border" />}
    </>
  )
  const { field, trailingRows, close } = props
  const body = { field, trailingRows, close, ownRows }
  return (
    <Popover open={open} onOpenChange={onOpenChange}>
      {children}
      <PopoverContent
        // The keys also open the menu that the pointer has opened, and go into it.
        key={String(fromKeyboard)}
        side="bottom"
        align="end"
        sideOffset={6}
        sizing="fit"
        padding="none"
        aria-label="More options"
        // Who opened it with the pointer goes on typing.
        onOpenAutoFocus={(event) => fromKeyboard || event.preventDefault()}
        onCloseAutoFocus={(event) => {
          event.preventDefault()
          // Unless the press that closed it has put the keyboard elsewhere.
          if (fromKeyboard && !focusedElement()) returnFocus()
        }}
      >
        {replaceBody ||
          (Menu && registry ? (
            <HostBoundary what="menu of a writing field" fallback={<StandInMenu {...body} registry={false} />}>
              <Menu {...body} />
            </HostBoundary>
          ) : (
            <StandInMenu {...body} registry={registry} />
          ))}
      </PopoverContent>
    </Popover>
  )
}

interface FieldMenuRowProps {
  icon?: ReactNode
  disabled?: boolean | undefined
  onClick(): unknown
  children: ReactNode
}

export function FieldMenuRow({ icon, disabled, onClick, children }: FieldMenuRowProps) {
  return <Tile variant="quiet" menuRow icon={icon} title={children} disabled={disabled} onClick={() => onClick()} />
}

/** The menu of a page whose host brings none. */
export function StandInMenu({
  field,
  ownRows,
  trailingRows,
  close,
  registry,
}: FieldMenuAddOnProps & { registry: boolean }) {
  useEffect(() => {
    if (registry) warnMissingAddOn('Menu')
  }, [registry])

  async function copy(): Promise<void> {
    const text = field.getText()
    close()
    if (text && (await copyWithNotice(text))) field.flashCopied()
  }
  return (
    <div
      data-writing-field-host={registry ? STAND_IN_UNCONFIGURED : undefined}
      className="flex w-48 flex-col gap-0.5 p-1"
    >
      {ownRows}
      {registry && field.showCopyButton && (
        <FieldMenuRow icon={<CopyGlyph />} onClick={copy}>
          Copy
        </FieldMenuRow>
      )}
      {trailingRows}
    </div>
  )
}
