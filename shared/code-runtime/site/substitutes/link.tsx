/*
 * Draws a framework's link component as a plain anchor, with the routing options kept from the
 * DOM. If the address fails the check, the anchor has no `href`: its content still shows, but it
 * leads nowhere.
 */
import type { ComponentProps } from 'react'
import { isSafeAddress } from '../../stored-page'

interface LinkProps extends Omit<ComponentProps<'a'>, 'href'> {
  href?: unknown
  prefetch?: unknown
  replace?: unknown
  scroll?: unknown
  shallow?: unknown
  legacyBehavior?: unknown
  passHref?: unknown
  locale?: unknown
}

/** A plain link. The framework's routing options mean nothing in this page. */
export function Link({
  href,
  prefetch: _prefetch,
  replace: _replace,
  scroll: _scroll,
  shallow: _shallow,
  legacyBehavior: _legacyBehavior,
  passHref: _passHref,
  locale: _locale,
  ...props
}: LinkProps) {
  return <a {...props} href={isSafeAddress(href) ? href : undefined} />
}

export default Link
