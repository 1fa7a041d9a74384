import { cn } from '@quendal/design-system/cn'
import { splitForMiddleTruncate } from './split'

export interface MiddleTruncateProps {
  text: string
  /** How many characters of the text's end stay. */
  tail?: number
  /** Something after the text that stays whole, such as a file's extension. */
  end?: string
  /** Where the line is too short, the end goes before the text is cut. */
  endGivesWay?: boolean
  /** Stands after the end, and goes first where the line is too short. */
  endSuffix?: string
  /** Null for none. */
  title?: string | null
  className?: string
}

/** For a screen reader alone. Selected, the text would be copied twice. */
const Spoken = ({ text }: { text: string }) => <span className="sr-only select-none">{text}</span>

function Cut({ head, end }: { head: string; end: string }) {
  return (
    <>
      <span aria-hidden className="min-w-0 truncate whitespace-pre">
        {head}
      </span>
      <span aria-hidden className="shrink-0 whitespace-pre">
        {end}
      </span>
    </>
  )
}

/** One line of text that is cut in its middle, so that its end can be read. */
export function MiddleTruncate({
  text,
  tail,
  end,
  endGivesWay = false,
  endSuffix,
  title,
  className,
}: MiddleTruncateProps) {
  const keepsEnd = end !== undefined && !endGivesWay
  const { head, end: kept } = keepsEnd ? { head: text, end } : splitForMiddleTruncate(text, tail)
  if (end === undefined || keepsEnd) {
    const whole = head + kept
    return (
      <span title={title === null ? undefined : (title ?? whole)} className={cn('relative flex min-w-0', className)}>
        <Spoken text={whole} />
        <Cut head={head} end={kept} />
      </span>
    )
  }

  const whole = text + end + (endSuffix ?? '')
  return (
    <span
      data-end-gives-way=""
      title={title === null ? undefined : (title ?? whole)}
      // What finds no room wraps to a second line, which is hidden. The last part is the first to wrap.
      className={cn('relative flex h-[1lh] min-w-0 flex-wrap overflow-hidden', className)}
    >
      <Spoken text={whole} />
      <span data-name="" className="flex min-w-0 max-w-full">
        <Cut head={head} end={kept} />
      </span>
      <span aria-hidden data-gives-way="" className="whitespace-pre">
        {end}
      </span>
      {endSuffix && (
        <span aria-hidden data-gives-way-first="" className="whitespace-pre">
          {endSuffix}
        </span>
      )}
    </span>
  )
}
