import { Textarea } from '@quendal/design-system/control-textarea'
import type { WritingBoxProps } from '../../contract'
import { useFrame } from '../frame/context'

const USUAL_ROWS = 3

/** Longer texts, in the page's own field where it has one. It remembers nothing. */
export function PlainWritingBox(props: WritingBoxProps) {
  const { renderWritingBox } = useFrame()
  const { value, onValueChange, label, rows = USUAL_ROWS, ...others } = props
  if (renderWritingBox) return renderWritingBox({ ...props, rows })
  return (
    <Textarea
      {...others}
      data-applet-stand-in="writing-box"
      title="This app's host has no voice input"
      aria-label={label || others.placeholder || 'Text'}
      rows={rows}
      value={value}
      onChange={({ target }) => onValueChange(target.value)}
    />
  )
}
