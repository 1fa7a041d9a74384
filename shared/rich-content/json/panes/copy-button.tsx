import { CopiedCheck, useCopyFlash } from '@quendal/design-system/copy-flash'
import { useClipboard } from '@quendal/kit/clipboard'
import type { ComponentType } from 'react'
import { JsonIconButton } from '../viewer/bars'

interface RowCopyButtonProps {
  label: string
  /** Its tip, where that says more than the label. */
  title?: string
  Icon: ComponentType<{ className?: string }>
  /** Only worked out when it is copied. */
  text(): string
  tabIndex?: number
}

/** Copies something of a row. It says so itself, without a notice. */
export function RowCopyButton({ label, title = label, Icon, text, tabIndex }: RowCopyButtonProps) {
  const { copyText } = useClipboard()
  const { copied, copies, flash } = useCopyFlash()
  return (
    <JsonIconButton
      Icon={Icon}
      aria-label={label}
      title={title}
      tabIndex={tabIndex}
      {...(copied && { icon: <CopiedCheck copies={copies} /> })}
      onClick={async () => {
        if (await copyText(text())) flash()
      }}
    />
  )
}
