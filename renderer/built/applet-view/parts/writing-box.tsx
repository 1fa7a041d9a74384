import type { WritingBoxProps } from '@quendal/applets/contract'
import { ProTextarea } from '@quendal/design-system/writing-field'

export const WritingBox = ({ value, onValueChange, label, ...others }: WritingBoxProps) => (
  <ProTextarea
    {...others}
    enableVoice={false}
    menuActions="none"
    aria-label={label || others.placeholder || 'Text'}
    value={value}
    onChange={({ target }) => onValueChange(target.value)}
  />
)
