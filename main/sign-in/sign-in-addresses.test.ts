import { expect, test } from 'vitest'
import { isSignInScreen, isSignOutHop, signedInCode, startsSignOut } from './sign-in-addresses'

const WEB = 'https://www.orvek.example'
const COMPANY = 'acme.example:8443'

test.each([
  ['ours://signed-in?code=abcdefgh', 'abcdefgh'],
  ['ours://signed-in/?code=abcd%2Defg_&code=other-code', 'abcd-efg_'],
  [`ours://signed-in?code=${'a'.repeat(201)}`, null],
  ['ours://signed-in?code=abcdefg', null],
  ['ours://signed-in?code=abcd.efgh', null],
  ['ours://signed-in?code=abcdefgh%0A', null],
  ['ours://open?code=abcdefgh', null],
  ['theirs://signed-in?code=abcdefgh', null],
  ['--flag', null],
])('%s carries the code %s', (link, code) => {
  expect(signedInCode(link, 'ours')).toBe(code)
})

test.each([
  [`${WEB}/login?next=/`, COMPANY, true],
  [`${WEB}/auth/login/more`, null, true],
  [`https://${COMPANY}/sign-in`, COMPANY, true],
  [`${WEB}/loginx`, COMPANY, false],
  ['https://acme.example/login', COMPANY, false],
  ['file:///login', '', false],
  ['login', COMPANY, false],
])('%s is a sign-in screen of %j: %s', (address, companyHost, isOne) => {
  expect(isSignInScreen(address, WEB, companyHost)).toBe(isOne)
})

test.each([
  [`${WEB}/api/org-space/carry/sign-out?to=x`, true, true],
  [`https://${COMPANY}/api/org-space/carry/out`, true, true],
  [`http://${COMPANY}/api/org-space/carry/out`, false, true],
  [`${WEB}/api/org-space/carry/out`, false, true],
  [`https://${COMPANY}/api/org-space/carry/sign-out`, false, true],
  [`${WEB}/api/org-space/carry/sign-out/more`, false, false],
  ['sign-out', false, false],
])('%s starts a sign-out: %s; is a hop of one: %s', (address, starts, isHop) => {
  expect({ startsSignOut: startsSignOut(address, WEB, COMPANY), isSignOutHop: isSignOutHop(address) }).toEqual({
    startsSignOut: starts,
    isSignOutHop: isHop,
  })
})
