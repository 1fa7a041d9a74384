/*
 * Stands in for a framework's image component with a plain `img`. Options that a plain image can't
 * use are taken out by name, so they don't reach the DOM with the remaining properties.
 */
import { fieldOf } from '@quendal/kit/unknown-value'
import type { ComponentProps, CSSProperties } from 'react'

interface ImageProps extends Omit<ComponentProps<'img'>, 'src' | 'alt' | 'placeholder'> {
  /** An address, or an imported picture that holds one. */
  src?: unknown
  alt?: unknown
  fill?: boolean
  priority?: boolean
  quality?: unknown
  placeholder?: unknown
  blurDataURL?: unknown
  unoptimized?: unknown
  loader?: unknown
}

/**
 * The given `style` is spread over these, so a page can still choose another `objectFit`.
 */
const FILLING: CSSProperties = { position: 'absolute', inset: 0, width: '100%', height: '100%', objectFit: 'cover' }

/**
 * Takes a string as it is, or the `src` of an imported picture. Anything else gives undefined, and
 * the image has no address.
 */
const addressIn = (src: unknown) => {
  const address = typeof src === 'string' ? src : fieldOf(src, 'src')
  return typeof address === 'string' ? address : undefined
}

/** A plain image. */
export function Image({
  src,
  alt,
  fill,
  priority,
  style,
  quality: _quality,
  placeholder: _placeholder,
  blurDataURL: _blurDataURL,
  unoptimized: _unoptimized,
  loader: _loader,
  ...props
}: ImageProps) {
  return (
    <img
      loading={priority ? 'eager' : 'lazy'}
      decoding="async"
      {...props}
      src={addressIn(src)}
      alt={typeof alt === 'string' ? alt : ''}
      style={fill ? { ...FILLING, ...style } : style}
    />
  )
}

export default Image
