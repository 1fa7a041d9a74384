/*
 * Pins down how a link is read and what it does to the working organization. The first table
 * covers parsing alone; the later ones go through the whole resolution with Acme held, so a switch
 * to Beta or a stay in Acme shows in the result. The sentences are written out in full, which
 * makes a change of wording fail here.
 */
import { expect, test } from 'vitest'
import { ACME, BETA, FOREIGN, member } from '../testing/database'
import { decideOrganizationLink, type LinkedChoiceSources, organizationParamOf, resolveOrganizationWithLink } from '.'

/**
 * Beta's stored slug has spaces and capitals, so the links to beta-team match only if the stored
 * side is normalised too.
 */
const memberships = [member(ACME, 'Acme'), member(BETA, 'Beta', { slug: ' Beta-Team ' })]
const NIL = '00000000-0000-0000-0000-000000000000'

/**
 * The account's choice is null and Acme is held, so any result other than Acme comes from the
 * link.
 */
const follow = (link: LinkedChoiceSources['link'], more: Partial<LinkedChoiceSources> = {}) =>
  resolveOrganizationWithLink({ memberships, held: ACME, readAccount: async () => null, link, ...more })

// The plus sign and %20 both decode to spaces, which are trimmed before the slug is tested. A bare
// "org" is a key with an empty value, hence malformed and not absent. 101 letters is one more than
// a slug may have.
test.each([
  [null, { kind: 'absent' }],
  ['a=b', { kind: 'absent' }],
  [`https://app.test/page?a=b&org=${BETA}#top`, { kind: 'named', organizationId: BETA }],
  ['#/route?org=+ACME-Team%20', { kind: 'addressed', slug: 'acme-team' }],
  [new URLSearchParams({ org: NIL }), { kind: 'addressed', slug: NIL }],
  ['org', { kind: 'malformed', raw: '' }],
  ['org=-team', { kind: 'malformed', raw: '-team' }],
  [`org=${'a'.repeat(101)}`, { kind: 'malformed', raw: 'a'.repeat(101) }],
])('the link %s asks for %j', (link, param) => {
  expect(organizationParamOf(link)).toEqual(param)
})

// The first two links have no "=" and are read as bare values; the third is read as a query. The
// outcome carries the id as the membership spells it, even for the upper-case link.
test.each([BETA, BETA.toUpperCase(), '?org=beta-team#top'])('%s switches, and says so', async (link) => {
  expect(await follow(link)).toEqual({
    organization: memberships[1],
    rung: 'link',
    outcome: {
      kind: 'honoured',
      organizationId: BETA,
      organizationName: 'Beta',
      announcement:
        'You are now working in Beta because the link you followed is filed under it. You were working in Acme. Switch back any time with the organization switcher in the sidebar.',
    },
  })
})

const notAMember = (account: string) =>
  `The link you followed is for an organization this account is not a member of, so nothing was opened and you were not moved. ${account} Sign in with the account the link was meant for, or ask whoever sent it to give this account access.`

// In each row the choice stays Acme by the held rung and only the outcome differs. The row for
// "other" shows that a share does not help a slug, although its callback would say yes.
test.each<[string | null, Partial<LinkedChoiceSources>, object]>([
  [null, {}, { kind: 'no-link' }],
  [ACME.toUpperCase(), {}, { kind: 'already-current', organizationId: ACME }],
  [FOREIGN, { admittedByAShare: async (id) => id === FOREIGN }, { kind: 'admitted', organizationId: FOREIGN }],
  [
    FOREIGN,
    { signedInAs: 'ada@example.com', admittedByAShare: () => false },
    { kind: 'refused', reason: 'not-a-member', message: notAMember('You are signed in as ada@example.com.') },
  ],
  [
    'other',
    { admittedByAShare: () => true },
    { kind: 'refused', reason: 'not-a-member', message: notAMember('Check which account you are signed in as.') },
  ],
  [
    'a_b',
    {},
    {
      kind: 'refused',
      reason: 'malformed',
      message:
        'The link you followed names an organization we cannot read ("a_b"), so nothing was switched and you were left where you were. Ask whoever sent it for the link again.',
    },
  ],
  [
    BETA,
    { switchWhenALinkAsks: false, messages: { offerAction: (name) => `Go to ${name}` } },
    {
      kind: 'offered',
      organizationId: BETA,
      organizationName: 'Beta',
      actionLabel: 'Go to Beta',
      message:
        'The link you followed is for Beta, and you are working in Acme. "Switch organization when a link asks" is turned off in your settings, so nothing changed — switch to Beta to open it.',
    },
  ],
])('%s leaves the person where they are (%#)', async (link, more, outcome) => {
  expect(await follow(link, more)).toEqual({ organization: memberships[0], rung: 'held', outcome })
})

// Calls the decision directly, because `follow` always has Acme as the working organization.
test('with no working organization a link is followed in silence, whatever the setting', () => {
  const param = { kind: 'addressed', slug: 'acme' } as const
  const outcome = decideOrganizationLink({
    param,
    memberships,
    currentOrganizationId: null,
    switchWhenALinkAsks: false,
  })
  expect(outcome).toMatchObject({ kind: 'honoured', announcement: null })
})
