import { settings } from '@quendal/settings'
import { expect, test } from 'vitest'
import { ownSiteLink } from './own-site-link'

const site = (slug: string) => `https://${slug}.${settings.apexDomain}`

test.for([
  ['/hub', 'hub', 'Hub'],
  ['/hub/', 'hub', 'Hub'],
  ['/hub?row=path:/pricing-plans', 'hub-row', 'Pricing Plans'],
  ['/hub?row=path:/', 'hub-row', 'Home'],
  ['/hub?row=path:/:site/terms-of-use', 'hub-row', 'Terms of Use'],
  ['/hub?row=anon_form:17', 'hub-row', 'Form'],
  ['/hub?row=teapot:17', 'hub-row', 'Page'],
  ['/hub/start?step=review', 'review', 'Review and publish'],
  [`${settings.web}/hub`, 'hub', 'Hub'],
  [site('harbor'), 'company-page', 'Home'],
  [`${site('HARBOR')}./numbers/kpis-and-faqs/`, 'company-page', 'KPIs and FAQs'],
  [`${site('harbor')}/100%25_%zz`, 'company-page', '100%25 %zz'],
] as const)('%s is %s, called %s', ([href, kind, label]) => {
  expect(ownSiteLink(href)).toMatchObject({ kind, label, href })
})

test.for([
  '',
  '/hub/start',
  '/hub/other',
  '/about',
  'https://elsewhere.example/hub',
  '//elsewhere.example/hub',
  'mailto:a@b.example',
  'https://',
  site('www'),
  site('app'),
  site('a.b'),
  `${settings.database}/rest`,
])('"%s" is no page of a site', (href) => {
  expect(ownSiteLink(href)).toBeUndefined()
})
