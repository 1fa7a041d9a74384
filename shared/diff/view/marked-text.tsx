import { cn } from '@quendal/design-system/cn'
import type { ComponentProps } from 'react'

type ChangeType = 'removed' | 'added'

/** What was removed or added. Screen readers say so, since a colour tells them nothing. */
export function Changed({ type, className, ...props }: ComponentProps<'ins'> & { type: ChangeType }) {
  const Element = type === 'removed' ? 'del' : 'ins'
  return <Element className={cn('no-underline', className)} {...props} />
}

const WITHOUT_WIDTH = /^[\p{Cf}\p{Mn}\r]+$/u

/** A changed character that has no width would be marked, and nobody could see it. */
export const roomForMark = (text: string) => WITHOUT_WIDTH.test(text) && 'px-0.5'

const DIRECTION_CONTROLS = /([\u202a-\u202e\u2066-\u2069])/

/**
 * A text whose control characters of writing direction show, each shut in by itself: one alone could make a line read
 * as something else than it says.
 */
export function SafeText({ text }: { text: string }) {
  if (!DIRECTION_CONTROLS.test(text)) return text
  return text.split(DIRECTION_CONTROLS).map((part, index) =>
    DIRECTION_CONTROLS.test(part) ? (
      // biome-ignore lint/suspicious/noArrayIndexKey: the parts of a text have no other name.
      <bdi key={index} title="Changes the writing direction" className="bg-warning/40 px-0.5">
        {part}
      </bdi>
    ) : (
      part
    ),
  )
}
