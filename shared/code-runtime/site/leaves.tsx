/*
 * Draws the small parts of a site that hold no state: links, images, icons and network logos. Each
 * marks its outermost element with `LEAF`. A link or image whose address fails its check is
 * replaced by a `StandNote`, while a logo with an unknown name draws nothing.
 */
import { DynamicIcon } from '@quendal/icons/by-name'
import { PLATFORM_GLYPHS } from '@quendal/icons/platform-glyphs'
import { ownValue } from '@quendal/kit/own-value'
import type { ComponentProps, ReactNode } from 'react'
import { isSafeAddress, storedImageAddressOk } from '../stored-page'
import { StandNote } from './stand-note'

const LEAF = { 'data-orvek-primitive': 'leaf' }

interface LinkProps {
  href?: string
  className?: string
  target?: string
  rel?: string
  'aria-label'?: string
  title?: string
  children?: ReactNode
}

export function Link({ href, rel, target, ...props }: LinkProps) {
  if (!isSafeAddress(href)) return <StandNote>{`This link's address "${href ?? ''}" cannot be opened.`}</StandNote>
  // An address with an http or https scheme gets this fixed `rel` in place of the one given. A
  // path such as `/a` keeps its own.
  const isOutside = /^https?:/i.test(href)
  return <a {...LEAF} {...props} href={href} target={target} rel={isOutside ? 'noopener noreferrer' : rel} />
}

export function Image({ src, alt = '', loading = 'lazy', ...props }: ComponentProps<'img'>) {
  if (!storedImageAddressOk(src)) return <StandNote>This image has no address it can be drawn from.</StandNote>
  return <img {...LEAF} {...props} src={src} alt={alt} loading={loading} />
}

interface IconProps {
  name: string
  className?: string
  size?: number
  'aria-label'?: string
}

/**
 * With a label the icon is announced as an image of that name; without one it is hidden from
 * screen readers.
 */
export function Icon({ name, className, size = 20, 'aria-label': label }: IconProps) {
  return (
    <span
      {...LEAF}
      className="inline-flex"
      {...(label ? { role: 'img', 'aria-label': label } : { 'aria-hidden': true })}
    >
      <DynamicIcon name={name} className={className} size={size} />
    </span>
  )
}

/** The logo of a network; nothing for a name that is none. */
export function PlatformMark({ name, className, size = 16 }: Omit<IconProps, 'aria-label'>) {
  // Only own keys of the table count, so an inherited name such as `toString` finds no logo.
  const Mark = ownValue(PLATFORM_GLYPHS, name)
  return Mark ? (
    <span {...LEAF} className="inline-flex" aria-hidden>
      <Mark className={className} size={size} />
    </span>
  ) : null
}
