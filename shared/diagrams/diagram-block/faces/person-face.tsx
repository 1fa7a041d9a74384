/*
 * Draws a person as a symbol with the name inside, and the description and years of life below it.
 * The shape tells the sex, a filled symbol an affected person, and a slanting bar a deceased one.
 * The proband has a heavier outline, a halo and the letter P. What can't be told from the data is
 * left out, apart from an unknown sex, which has a symbol of its own.
 */
import { cn } from '@quendal/design-system/cn'
import { Position } from '@xyflow/react'
import { BoxHandles, type FaceProps, FaceRoot, labelOf, useSmallText } from './face-parts'
import { lifeYears, symbolOf } from './person'
import { wordsIn } from './words'

/**
 * Turned by 45 degrees, a square of 80 is about 113 wide; the scale of 0.78 used below brings that
 * to about 88. The classes go on the outline alone, so the name inside stays upright.
 */
const SYMBOLS = { female: 'rounded-full', male: 'rounded-lg', unknown: 'rounded-lg rotate-45' } as const

/** A person of a family tree, as geneticists draw them. */
export function PersonFace(props: FaceProps) {
  const { id, data, selected } = props
  const label = labelOf(props)
  const symbol = symbolOf(data.gender)
  // Only a real `true` counts for these marks. A text such as "true" or the number 1 leaves them
  // off.
  const isProband = data.proband === true
  const isAffected = data.affected === true
  const years = lifeYears(data)
  const description = wordsIn(data.description)
  const small = useSmallText()
  // The symbol has to stay first and centred in the box, 80 pixels high at the usual root size:
  // coupleLine computes its middle from the box's top and width and PERSON_SYMBOL. Handles are
  // fixed to the bottom and the top, whatever sides the node carries, so that lines run from
  // parents down to children.
  return (
    <FaceRoot id={id} data={data} face="person" className="flex w-32.5 flex-col items-center gap-1">
      <div className="relative grid size-20 place-items-center" title={label}>
        <span
          aria-hidden
          className={cn(
            'absolute inset-0',
            SYMBOLS[symbol],
            // A square on its corner is wider than the one that stands.
            symbol === 'unknown' && 'scale-[0.78]',
            isAffected ? 'bg-primary' : 'bg-card',
            isProband || selected ? 'border-3 border-primary' : 'border-2 border-primary/70',
            isProband && 'ring-4 ring-primary/25',
          )}
        />
        {data.deceased === true && (
          <span aria-hidden className="absolute h-0.5 w-[130%] -rotate-45 bg-foreground" data-diagram-deceased="" />
        )}
        <span
          dir="auto"
          className={cn(
            'relative line-clamp-3 max-w-16 text-center font-semibold text-xs leading-tight [overflow-wrap:anywhere]',
            isAffected ? 'text-primary-foreground' : 'text-foreground',
          )}
        >
          {label}
        </span>
        {isProband && (
          <span
            title="Proband"
            className={cn(
              'absolute -bottom-1 -left-1 rounded-sm bg-primary px-1 font-bold text-primary-foreground',
              small,
            )}
          >
            P
          </span>
        )}
      </div>
      {description && (
        <p dir="auto" title={description} className="max-w-full truncate text-muted-foreground text-xs">
          {description}
        </p>
      )}
      {years && <p className={cn('text-muted-foreground tabular-nums', small)}>{years}</p>}
      <BoxHandles editing={data.editing} source={Position.Bottom} target={Position.Top} />
    </FaceRoot>
  )
}
