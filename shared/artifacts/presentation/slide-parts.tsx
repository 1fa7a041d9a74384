import { cn } from '@quendal/design-system/cn'
import { useHidesSomething } from '@quendal/design-system/use-hides-something'
import { type CSSProperties, type ReactNode, useRef } from 'react'
import { shownText } from '../shown-text'
import { type columnsOf, extraOf, type figuresOf, type Slide, shownTexts, slideText } from './deck-data'
import { gradient, type TypeSize, useSlideLook } from './slide-look'

/** A text of a slide, in which two asterisks on each side make words bold. No other marks are read. */
function SlideText({ text }: { text: string }) {
  return text.split(/\*\*([\s\S]+?)\*\*/).map((part, index) =>
    // biome-ignore lint/suspicious/noArrayIndexKey: the parts have no state.
    index % 2 === 1 ? <strong key={index}>{part}</strong> : part,
  )
}

interface LineProps {
  text: string
  size: TypeSize
  className?: string
  style?: CSSProperties
}

/** Nothing for an empty text. */
export function SlideLine({ text, size, className, style }: LineProps) {
  const look = useSlideLook()
  if (text === '') return null
  return (
    <p className={cn('wrap-anywhere leading-snug', className)} style={{ ...look.size(size), ...style }}>
      <SlideText text={text} />
    </p>
  )
}

/** In the slide's colours, or white on a coloured ground. */
export function SlideHeading({ text, size, onGround = false }: Omit<LineProps, 'style'> & { onGround?: boolean }) {
  const { primary, secondary, isFancy } = useSlideLook()
  const look = isFancy ? { backgroundImage: gradient(120, primary, secondary) } : { color: primary }
  return (
    <SlideLine
      text={text}
      size={size}
      className={cn(
        'font-bold leading-tight tracking-tight',
        onGround ? 'text-white' : isFancy && 'bg-clip-text text-transparent',
      )}
      style={onGround ? undefined : look}
    />
  )
}

/** The small label above a heading. */
export function Eyebrow({ slide, onGround = false }: { slide: Slide; onGround?: boolean }) {
  const { accent, size } = useSlideLook()
  const text = shownText(extraOf(slide, 'eyebrow'))
  if (text === '') return null
  return (
    <p
      data-slide-label=""
      className={cn(
        'w-fit rounded-full px-2.5 py-0.5 font-semibold uppercase tracking-wider',
        onGround ? 'bg-white/18 text-white' : 'text-foreground',
      )}
      style={{ ...size('label'), ...(!onGround && { backgroundColor: `${accent}1A` }) }}
    >
      <SlideText text={text} />
    </p>
  )
}

/** The label, the title and the description, with which most layouts begin. */
export function HeadingBlock({ slide }: { slide: Slide }) {
  return (
    <div className="flex flex-col gap-2">
      <Eyebrow slide={slide} />
      <SlideHeading text={slideText(slide, 'title')} size="heading" />
      <SlideLine text={slideText(slide, 'description')} size="description" className="text-muted-foreground" />
    </div>
  )
}

export function Bullets({ bullets }: { bullets: unknown }) {
  const { primary, accent, isFancy, size } = useSlideLook()
  const texts = shownTexts(bullets)
  if (texts.length === 0) return null
  return (
    // A few bullets fill the height of their slide, and many are as high as their texts.
    <ul className="flex grow flex-col gap-2">
      {texts.map((text, index) => (
        <li
          // biome-ignore lint/suspicious/noArrayIndexKey: two bullets may say the same, and none has a state.
          key={index}
          className={cn(
            'flex max-h-48 min-h-fit grow flex-col justify-center transition duration-450 ease-out motion-reduce:transition-none starting:-translate-x-5 starting:opacity-0',
            isFancy && 'rounded-lg bg-muted px-3 py-2',
          )}
          style={{ transitionDelay: `${index * 70}ms` }}
        >
          <div className="flex items-baseline gap-3">
            <span
              aria-hidden
              className="size-2 shrink-0 rounded-full"
              style={{ backgroundImage: gradient(135, primary, accent) }}
            />
            <span className="wrap-anywhere min-w-0 leading-snug" style={size('bullet')}>
              <SlideText text={text} />
            </span>
          </div>
        </li>
      ))}
    </ul>
  )
}

/** On a coloured ground all words are light, whichever part of a slide says them. */
export const ON_GROUND = {
  color: '#fff',
  '--foreground': '0 0% 100%',
  '--muted-foreground': '0 0% 92%',
  '--muted': '0 0% 100% / 0.16',
} as CSSProperties

interface SlideFrameProps {
  /** The background has the deck's colours instead of the slide's surface. */
  hasGround?: boolean
  isCentred?: boolean
  className?: string
  children: ReactNode
}

/** The card of every slide but those that an image fills. What doesn't fit scrolls. */
export function SlideFrame({ hasGround = false, isCentred = false, className, children }: SlideFrameProps) {
  const { primary, secondary, accent, isFancy, isDeluxe } = useSlideLook()
  const box = useRef<HTMLDivElement>(null)
  const hidesSomething = useHidesSomething(box, 1)
  const washes = [
    `radial-gradient(circle at top left, ${primary}0D, transparent 50%)`,
    `radial-gradient(circle at bottom right, ${accent}0D, transparent 50%)`,
  ]
  return (
    <div
      className="relative size-full overflow-hidden rounded-xl border bg-card"
      style={{
        ...(hasGround && { ...ON_GROUND, backgroundImage: gradient(135, primary, secondary) }),
        ...(isDeluxe && !hasGround && { backgroundImage: washes.join(', ') }),
      }}
    >
      {isFancy && !hasGround && (
        <span
          aria-hidden
          className="absolute -top-20 -right-20 size-40 rounded-full opacity-7"
          style={{ backgroundColor: accent }}
        />
      )}
      <div
        ref={box}
        tabIndex={hidesSomething ? 0 : undefined}
        className="relative flex size-full flex-col overflow-auto p-8"
      >
        <div
          className={cn(
            'flex w-full flex-col gap-4',
            isCentred ? 'm-auto items-center text-center' : 'grow',
            className,
          )}
        >
          {children}
        </div>
      </div>
    </div>
  )
}

export function Figures({ figures }: { figures: ReturnType<typeof figuresOf> }) {
  const { primary, accent } = useSlideLook()
  if (figures.length === 0) return null
  return (
    <div
      className="my-auto grid gap-4"
      style={{ gridTemplateColumns: `repeat(${Math.min(3, Math.max(1, figures.length))}, minmax(0, 1fr))` }}
    >
      {figures.map(({ value, label }, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: two figures may be the same, and none has a state.
        <div key={index} className="rounded-lg border p-4 text-center">
          <SlideLine
            text={value}
            size="figure"
            className="bg-clip-text font-bold text-transparent tabular-nums"
            style={{ backgroundImage: gradient(120, primary, accent) }}
          />
          <SlideLine text={label} size="figureLabel" className="text-muted-foreground" />
        </div>
      ))}
    </div>
  )
}

export function Columns({ columns }: { columns: ReturnType<typeof columnsOf> }) {
  const { primary } = useSlideLook()
  const haveTitles = columns.some(({ title }) => title !== '')
  return (
    <div className="grid grow gap-6 @md:grid-cols-2">
      {columns.map(({ title, bullets }, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: two columns may be the same, and none has a state.
        <div key={index} className="flex min-w-0 flex-col gap-2">
          {haveTitles && title === '' ? (
            // Beside a column with a title, the bullets begin at one height.
            <SlideLine text={'\u00a0'} size="columnHeading" className="hidden @md:block" />
          ) : (
            <SlideLine text={title} size="columnHeading" className="font-semibold" style={{ color: primary }} />
          )}
          <Bullets bullets={bullets} />
        </div>
      ))}
    </div>
  )
}
