/*
 * Turns a site record into the words and links of a form's page. The way to an account falls back
 * in order: the portal with open signup, then a prepared mail to the company, then the sign-in
 * page.
 */
import { portalPath } from '../../portal/portal-paths'
import { STATUS_PATH } from '../../site-model/site-path'
import { addressPart, textOrNull } from '../../site-model/texts'
import { contactOf } from './contact'
import type { SiteRecord } from './site-record'

/** The page of a form, and how whoever has sent it gets an account. */
export function formView(site: SiteRecord, join: (path: string) => string, main: string) {
  const { form, look } = site
  const title = form?.title ?? 'this form'
  const signInHref = join('/auth/login?to=portal')
  const { email } = contactOf(site)
  const askHref =
    email &&
    `mailto:${email}?subject=${addressPart(`Account invitation: ${look.name}`)}&body=${addressPart(
      `I just sent ${title}. Please invite me to an account.`,
    )}`
  // Both the signup flag and a slug are needed; a form with the slug 'harbor' but selfSignup false
  // still ends at the mail or sign-in link.
  const slug = form?.account?.selfSignup ? form.account.portalSlug : null
  const reference = textOrNull(form?.reference)
  return {
    title,
    href: join(form?.path ?? '/forms'),
    accountOpen: Boolean(slug),
    signUpHref: slug ? main + portalPath(slug) : (askHref ?? signInHref),
    askHref,
    signInHref,
    reference,
    statusHref: reference && `${join(STATUS_PATH)}?ref=${addressPart(reference)}`,
  }
}
