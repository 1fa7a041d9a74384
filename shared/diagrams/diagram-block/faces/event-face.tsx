/*
 * Draws an event as a rounded card: a tinted band with the time, then the name and a muted
 * description. The time is read from `details`, and both the band and the description vanish when
 * they have no words.
 */
import { cn } from '@quendal/design-system/cn'
import { BoxHandles, type FaceProps, FaceRoot, labelOf, sidesOf, useSmallText, Words } from './face-parts'
import { wordsIn } from './words'

/** What happened, below the time at which it did. */
export function EventFace(props: FaceProps) {
  const { id, data, selected } = props
  // A year may come as a number, since wordsIn writes 1969 as "1969". Even 0 keeps its band,
  // because the text "0" isn't empty.
  const time = wordsIn(data.details)
  const label = labelOf(props)
  const small = useSmallText()
  return (
    <FaceRoot
      id={id}
      data={data}
      face="event"
      className={cn(
        'min-w-37.5 max-w-55 rounded-xl border bg-card shadow-sm',
        selected ? 'border-primary ring-2 ring-primary' : 'border-primary/40',
      )}
    >
      {time && (
        <p
          dir="auto"
          className={cn('rounded-t-xl bg-primary/15 px-3 py-1 font-bold text-primary-ink uppercase', small)}
        >
          {time}
        </p>
      )}
      <div className="px-3 py-2">
        <p dir="auto" title={label} className="font-semibold text-sm leading-snug [overflow-wrap:anywhere]">
          {label}
        </p>
        <Words words={data.description} className="text-xs" />
      </div>
      <BoxHandles editing={data.editing} {...sidesOf(props)} />
    </FaceRoot>
  )
}
