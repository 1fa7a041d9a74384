import { Field } from '@quendal/design-system/fields'
import { isImeKey } from '@quendal/kit/keys'
import { useOwnText } from './use-writing'

interface FrameFieldProps {
  readonly label: string
  readonly text: string
  readonly placeholder: string
  /** In characters: the field is as wide as its text, within these. */
  readonly least: number
  readonly most: number
  readonly autoFocus?: boolean
  onChange(text: string): void
  onLeave?(): void
  /** Enter or Escape has ended the writing. */
  onEndByKey?(): void
}

/** More than the text itself needs, for the field's own edges. */
const EDGES = 4

/** A field for one line of a frame. Enter and Escape leave it. */
export function FrameField({
  label,
  text,
  placeholder,
  least,
  most,
  autoFocus,
  onChange,
  onLeave,
  onEndByKey,
}: FrameFieldProps) {
  const { value, write, settle } = useOwnText(text, onChange)
  const letters = Math.min(Math.max(value.length + 1, least), most) + EDGES
  return (
    <div className="nodrag nopan max-w-full" style={{ width: `${letters}ch` }}>
      <Field
        fill
        dir="auto"
        aria-label={label}
        value={value}
        placeholder={placeholder}
        autoFocus={autoFocus}
        onChange={({ currentTarget }) => write(currentTarget.value)}
        onBlur={() => {
          settle()
          onLeave?.()
        }}
        onKeyDown={(event) => {
          if (isImeKey(event) || (event.key !== 'Enter' && event.key !== 'Escape')) return
          event.stopPropagation()
          event.currentTarget.blur()
          onEndByKey?.()
        }}
      />
    </div>
  )
}
