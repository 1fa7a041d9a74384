import type { WritingBoxProps } from '@quendal/applets/contract'
import { ProTextarea } from '@quendal/design-system/writing-field'

/** A box of one line is as high as the fields beside it, and grows with its text. No buttons stand in it. */
const ONE_LINE = {
  autoGrow: true,
  controls: 'row',
  style: { paddingBlock: 'calc((var(--orvek-control-size) - 1lh) / 2 - 1px)' },
} as const

export const WritingBox = ({ value, onValueChange, label, ...others }: WritingBoxProps) => (
  <ProTextarea
    {...others}
    {...(others.rows === 1 && ONE_LINE)}
    enableVoice={false}
    menuActions="none"
    aria-label={label || others.placeholder || 'Text'}
    value={value}
    onChange={({ target }) => onValueChange(target.value)}
  />
)
