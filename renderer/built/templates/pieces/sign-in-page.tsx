/*
 * Wraps the SignIn form in a standard page, and shows links onward instead to a person who is
 * signed in.
 */
import { SignIn, useNav, useSignIn, useViewer } from '@quendal/site'
import type { SiteData } from '../../site-data/site-record/site-data'
import { Page, PrimaryLink, QuietLink } from './page'

/** A step on the way into the company's site. Who is in already is led on. */
export function SignInPage({ title, line }: { title?: string; line?: string }) {
  const step: SiteData['signIn'] = useSignIn()
  const { email }: SiteData['viewer'] = useViewer()
  // All three hooks run before the early return below, because React needs the same hooks in the
  // same order on each render.
  const { doors }: SiteData['nav'] = useNav()
  // The title and line from the props are not used in this case, so the page for a new password,
  // too, says "You are signed in".
  if (step.signedIn) {
    return (
      <Page title="You are signed in" line={email ? `As ${email}.` : null}>
        <div className="flex flex-wrap items-center gap-x-4 gap-y-2">
          <PrimaryLink href={step.homeHref}>Go to the first page</PrimaryLink>
          {doors.map((door) => (
            <QuietLink key={door.href} href={door.href}>
              {door.label}
            </QuietLink>
          ))}
        </div>
      </Page>
    )
  }
  // Props win over the texts of the step, which fill in where a template gives none.
  return (
    <Page title={title ?? step.title} line={line ?? step.line}>
      <SignIn className="flex w-full max-w-sm flex-col gap-3" />
      <p>
        <QuietLink href={step.homeHref}>Back to the first page</QuietLink>
      </p>
    </Page>
  )
}
