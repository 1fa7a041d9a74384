/*
 * Thanks a person who has just sent a form, shows the reference if there is one, and offers ways
 * to go on.
 */
import { useForm, useNav } from '@quendal/site'
import type { SiteData } from '../site-data/site-record/site-data'
import { Row, Rows } from './pieces/lists'
import { Page, PrimaryLink, QuietLink } from './pieces/page'

export default function FormDone() {
  // With a statusHref the main link leads there and says so; without one it goes to nav.home under
  // another label. For the account link accountOpen changes just the words, as the address is
  // signUpHref in both cases.
  const form: SiteData['form'] = useForm()
  const nav: SiteData['nav'] = useNav()
  return (
    <Page title="Thank you" line={`We have got ${form.title}, and answer as soon as we can.`}>
      {form.reference && (
        <Rows>
          <Row icon="receipt" title={form.reference} line="Your reference. Keep it to ask how things stand." />
        </Rows>
      )}
      <div className="flex flex-wrap items-center gap-x-5 gap-y-2">
        <PrimaryLink href={form.statusHref ?? nav.home}>
          {form.statusHref ? 'See how it stands' : 'Go to the first page'}
        </PrimaryLink>
        <QuietLink href={form.href}>Send another one</QuietLink>
        <QuietLink href={form.signUpHref}>{form.accountOpen ? 'Make an account' : 'Ask for an account'}</QuietLink>
      </div>
    </Page>
  )
}
