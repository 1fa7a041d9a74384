import type { ComponentProps, ComponentType, ReactNode } from 'react'

export interface SiteLinkTarget {
  readonly href: string
  readonly label: string
  readonly current?: boolean
  readonly external?: boolean
  readonly icon?: ReactNode
}

export type LinkComponent = ComponentType<ComponentProps<'a'>>

export interface SiteLinkProps {
  link: SiteLinkTarget
  className?: string
  as?: LinkComponent
}

const PlainLink: LinkComponent = (props) => <a {...props} />

export function SiteLink({ link, className, as: Link = PlainLink }: SiteLinkProps) {
  const { href, label, current, external, icon } = link
  const elsewhere = external && ({ target: '_blank', rel: 'noopener noreferrer' } as const)
  return (
    <Link
      href={href}
      aria-current={current ? 'page' : undefined}
      data-tap-target=""
      className={className}
      {...elsewhere}
    >
      {icon ? (
        <span data-site-link-icon="" className="inline-flex min-w-0 items-center gap-1.5">
          {icon}
          {label}
        </span>
      ) : (
        label
      )}
    </Link>
  )
}
