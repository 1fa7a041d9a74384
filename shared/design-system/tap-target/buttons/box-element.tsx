import { getTapTargetLinkComponent } from '@quendal/design-system/link-slot'
import { isScriptAddress } from '@quendal/kit/outbound/script-address'
import type { ButtonHTMLAttributes, ReactElement, ReactNode, RefCallback } from 'react'
import type { TapButtonProps } from './tap-props'

const LEAVES_THE_PAGE = /^(?:https?|mailto|tel):/i

type BoxForm = Pick<TapButtonProps, 'href' | 'target' | 'rel' | 'prefetch' | 'linkComponent' | 'as' | 'htmlFor'>

/** What the box carries in each of its forms. */
interface BoxAttributes {
  ref: RefCallback<HTMLElement>
  'aria-label'?: string
  'aria-description'?: string
  'aria-describedby'?: string
  title?: string
  className: string
  children: ReactNode
}

/** The box as a link, a disabled link, a label or a button. Only the button takes the further attributes. */
export function boxElement(
  { href, target, rel, prefetch, linkComponent, as, htmlFor }: BoxForm,
  box: BoxAttributes,
  button: ButtonHTMLAttributes<HTMLElement>,
): ReactElement {
  if (href && !isScriptAddress(href)) {
    // biome-ignore lint/a11y: a disabled link keeps its role, so that its name and state are read, and takes no focus.
    if (button.disabled) return <span role="link" aria-disabled="true" {...box} />
    if (LEAVES_THE_PAGE.test(href))
      return <a href={href} target={target ?? '_blank'} rel={rel ?? 'noopener noreferrer'} {...box} />
    const Link = linkComponent ?? getTapTargetLinkComponent()
    const link = { href, target, rel, ...box }
    return Link ? <Link {...link} prefetch={prefetch} /> : <a {...link} />
  }
  // biome-ignore lint/a11y/noLabelWithoutControl: the content comes with `box`.
  if (as === 'label') return <label htmlFor={htmlFor} {...box} />
  return <button type="button" {...box} {...button} className={box.className} />
}
