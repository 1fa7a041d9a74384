/*
 * Lists the company's email, phone, address and hours as rows under one heading, for the pages
 * that include it.
 */
import { useCompany } from '@quendal/site'
import type { SiteData } from '../../site-data/site-record/site-data'
import { Row, Rows } from './lists'
import { Part } from './page'

/** How to reach the company; nothing when it has said nothing of it. */
export function Contact() {
  const { contact }: SiteData['company'] = useCompany()
  // Without this the heading would stand over an empty bordered list. One value is enough to go
  // on: with only hours set, the part has a single row.
  if (!contact.email && !contact.phone && !contact.address && !contact.hours) return null
  return (
    <Part title="How to reach us">
      <Rows>
        {contact.email && <Row icon="mail" title={contact.email} href={`mailto:${contact.email}`} />}
        {contact.phone && <Row icon="phone" title={contact.phone} href={contact.phoneHref} />}
        {contact.address && <Row icon="map-pin" title={contact.address} />}
        {contact.hours && <Row icon="clock" title={contact.hours} />}
      </Rows>
    </Part>
  )
}
