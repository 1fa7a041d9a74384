import { flag, type Word } from '@quendal/design-system/attributes'
import { cn } from '@quendal/design-system/cn'
import { CheckGlyph } from '@quendal/icons/glyphs'
import type { ComponentProps, CSSProperties } from 'react'

export interface SwatchProps extends ComponentProps<'button'> {
  label?: string
  /** A colour, or any other background such as a gradient. */
  fill?: string
  /** Paints the background instead. */
  fillClass?: string
  /** The address of a picture that covers the swatch. */
  image?: string
  shape?: Word<'round' | 'square' | 'cell'>
  size?: Word<'2xs' | 'xs' | 'sm' | 'md' | 'lg' | 'xl' | '2xl'>
  /** When given, the swatch is a choice. */
  selected?: boolean
  /** The colour of what it holds. */
  ink?: Word<'dark' | 'light'>
  /** Greyed while it is not selected. */
  dimmed?: boolean
  caption?: string
  flush?: boolean
  noCheck?: boolean
}

function backgroundOf(fill: string | undefined, image: string | undefined): CSSProperties {
  if (!image) return { background: fill }
  const picture = `url(${JSON.stringify(image)}) center / cover`
  const isPainted = fill !== undefined && /gradient\(|url\(/.test(fill)
  return { background: fill === undefined ? picture : `${picture}${isPainted ? ',' : ''} ${fill}` }
}

/** One patch of a colour or a picture that can be pressed. */
export function Swatch({
  label,
  fill,
  fillClass,
  image,
  shape = 'round',
  size,
  selected,
  ink,
  dimmed,
  caption,
  flush,
  noCheck,
  role,
  title = label,
  className,
  style,
  children,
  ...props
}: SwatchProps) {
  const captioned = caption !== undefined
  const background = { ...backgroundOf(fill, image), ...style }
  const content = (
    <>
      {children !== undefined && (
        <span data-orvek-swatch-ink={ink && (ink === 'dark' ? 'dark' : 'light')} className="contents">
          {children}
        </span>
      )}
      {selected && !noCheck && (
        <span data-orvek-swatch-check="" aria-hidden>
          <CheckGlyph />
        </span>
      )}
    </>
  )
  return (
    <button
      type="button"
      aria-label={label}
      title={title}
      role={role}
      {...(selected !== undefined && { [role === 'radio' ? 'aria-checked' : 'aria-pressed']: selected })}
      data-orvek-swatch=""
      data-shape={shape}
      data-size={size ?? (shape === 'cell' ? undefined : 'sm')}
      data-state={selected === undefined ? undefined : selected ? 'checked' : 'unchecked'}
      data-dimmed={flag(dimmed)}
      data-flush={flag(flush)}
      data-captioned={flag(captioned)}
      className={cn('orvek-swatch', !captioned && fillClass, className)}
      style={captioned ? undefined : background}
      {...props}
    >
      {captioned ? (
        <>
          <span data-orvek-swatch-body="" className={fillClass} style={background}>
            {content}
          </span>
          <span data-orvek-swatch-caption="">{caption}</span>
        </>
      ) : (
        content
      )}
    </button>
  )
}
