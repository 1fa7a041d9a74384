/*
 * Draws the two links that send a client from the app to the web site, one to pay for a record and
 * one to set a password. Both build their address from the site's origin and the shared portal
 * paths, and open in a new window so that the app stays where it is.
 */
import { buttonVariants } from '@quendal/design-system/button'
import { cn } from '@quendal/design-system/cn'
import { SITE_ORIGIN } from '../../site-model/site-path'
import { portalPath, portalRecordPath } from '../portal-paths'

// What a client can do only on the platform's web site.

const IN_NEW_WINDOW = { target: '_blank', rel: 'noreferrer' } as const

interface PayOnWebsiteProps {
  slug: string
  recordId: string
  label: string
}

/**
 * Leads to the page of the record and starts no payment itself. A long label may wrap, which the
 * button's fixed size would prevent.
 */
export const PayOnWebsite = ({ slug, recordId, label }: PayOnWebsiteProps) => (
  <a
    {...IN_NEW_WINDOW}
    href={SITE_ORIGIN + portalRecordPath(slug, recordId)}
    data-portal-pay-live=""
    data-tap-target=""
    className={cn(
      buttonVariants({ variant: 'outline', size: null }),
      'wrap-anywhere shrink whitespace-normal px-3 py-1.5',
    )}
  >
    <span className="flex flex-col items-center leading-tight">
      {label} <span className="font-normal text-footnote text-muted-foreground">on the website</span>
    </span>
  </a>
)

/**
 * The query is added after the path, so the slug "harbor" gives the portal's address followed by
 * ?set_password=1.
 */
export const SetPasswordOnWebsite = ({ slug }: { slug: string }) => (
  <p data-portal-password-setter="" data-portal-password-live="" className="text-footnote text-muted-foreground">
    <a
      {...IN_NEW_WINDOW}
      href={`${SITE_ORIGIN}${portalPath(slug)}?set_password=1`}
      data-tap-target=""
      className="focus-ring rounded-sm text-primary-ink underline"
    >
      Set a password
    </a>{' '}
    on the website
  </p>
)
