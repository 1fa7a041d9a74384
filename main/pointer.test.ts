/*
 * Checks the way from text to pointer and back: app links and pasted text are parsed, a remembered
 * form is merged in, and the result becomes a key, an identity and a link. The pointers declared
 * first are shared by the tables as inputs and expected values. Nothing here changes state, so the
 * cases can run in any order.
 */
import { expect, test } from 'vitest'
import {
  appIdFor,
  isSafeKey,
  linkFor,
  parseAppLink,
  parsePasted,
  pointerKey,
  pointersInArgs,
  sharedLinkHost,
  withRememberedForm,
} from './pointer'

const quick = { kind: 'app', app: 'Crm_1', form: 'quick' } as const
const built = { ...quick, form: 'built' } as const
const site = { kind: 'site', origin: 'https://acme.example' } as const

// The first "app" counts, and an empty "form" is as good as none. "OPEN" fails because URL parsing
// keeps the case of a host under a scheme that is not special.
test.for([
  [' vivazevora://open?app=Crm_1\n', quick],
  ['vivazevora://open/ignored?app=Crm_1&app=other&form=', quick],
  ['vivazevora://open?app=Crm_1&form=quick', { ...quick, formGiven: true }],
  ['vivazevora://open?app=Crm_1&form=built', { ...built, formGiven: true }],
  [`vivazevora://open?app=${'a'.repeat(64)}`, { ...quick, app: 'a'.repeat(64) }],
  [`vivazevora://open?app=${'a'.repeat(65)}`, null],
  ['vivazevora://open?app=Crm_1&form=Built', null],
  ['vivazevora://open?app=a.b', null],
  ['vivazevora://open?app=a%0A', null],
  ['vivazevora://open', null],
  ['vivazevora://OPEN?app=a', null],
  ['vivazevora://signed-in?app=a', null],
  ['https://open?app=a', null],
] as const)('the link %j', ([text, pointer]) => {
  expect(parseAppLink(text)).toEqual(pointer)
})

test.for([
  ['vivazevora://open?app=Crm_1', quick, null],
  ['  acme.example ', site, null],
  ['https://acme.example/a?b#c', site, null],
  ['ACME.example/app/Crm_1/', quick, 'acme.example'],
  ['https://acme.example:8443/app/Crm_1', quick, 'acme.example'],
  ['https://acme.example/app/Crm_1/more', site, null],
  ['https://acme.example/app/no.id', site, 'acme.example'],
  ['https://localhost/app/Crm_1', null, 'localhost'],
  ['http://acme.example/app/Crm_1', null, null],
  ['acme.example:8443', null, null],
  ['', null, null],
] as const)('pasting %j', ([text, pointer, host]) => {
  expect({ parsePasted: parsePasted(text), sharedLinkHost: sharedLinkHost(text) }).toEqual({
    parsePasted: pointer,
    sharedLinkHost: host,
  })
})

test('of the arguments only app links count, in their order', () => {
  // A link names the form only when it is "built", so the quick pointer comes back without
  // `formGiven`.
  expect(pointersInArgs(['--flag', linkFor(built), 'acme.example', linkFor(quick)])).toEqual([
    { ...built, formGiven: true },
    quick,
  ])
})

test.for([
  ['a named form holds', { ...built, formGiven: true }, quick, built],
  ['else the remembered one', quick, built, built],
  ['else the asked one', built, undefined, built],
  ['a site has none', site, built, site],
] as const)('the form to open: %s', ([, asked, remembered, expected]) => {
  expect(withRememberedForm(asked, remembered)).toEqual(expected)
})

// The underscore of "Crm_1" stays in the key but turns into a hyphen in the identity; the colon
// before a port becomes "_" and then "-".
test.for([
  [quick, 'app-Crm_1', 'id.app-Crm-1', 'vivazevora://open?app=Crm_1'],
  [built, 'app-Crm_1', 'id.app-Crm-1', 'vivazevora://open?app=Crm_1&form=built'],
  [
    { ...site, origin: 'https://a.example:8443' },
    'site-a.example_8443',
    'id.site-a-example-8443',
    'https://a.example:8443/',
  ],
] as const)('key, identity and link of %j', ([pointer, key, identity, link]) => {
  expect({ pointerKey: pointerKey(pointer), appIdFor: appIdFor('id', key), linkFor: linkFor(pointer) }).toEqual({
    pointerKey: key,
    appIdFor: identity,
    linkFor: link,
  })
})

test("only an app's or a site's key may name something to delete", () => {
  const keys = ['app-a', 'site-a.example', 'account', '', '..', 'app-/../..', 'site-..\\..']
  expect(keys.filter(isSafeKey)).toEqual(['app-a', 'site-a.example'])
})
