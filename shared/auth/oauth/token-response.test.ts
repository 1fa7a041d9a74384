/*
 * Checks how a token endpoint's response becomes tokens or an error, and which sentence is taken
 * from an error body.
 */
import { expect, test } from 'vitest'
import { oauthErrorFromBody, tokensFrom } from './token-response'

const json = (status: number, body: object) => ({ status, contentType: 'application/json', body: JSON.stringify(body) })

test.each([
  [60, 60_000],
  [undefined, 3_600_000],
  [0, 3_600_000],
  [-5, 3_600_000],
  ['60', 3_600_000],
])('a life of %j seconds lasts %i ms', (expires_in, ms) => {
  // With 7 as the current time, a life of 60 gives 60,007. Zero, negative, missing and text values
  // fall back to an hour.
  expect(tokensFrom(json(200, { access_token: 'a', expires_in }), 'refresh_token', 7)).toEqual({
    accessToken: 'a',
    refreshToken: null,
    expiresAtMs: 7 + ms,
  })
})

test.each([
  [
    json(400, { error: 'invalid_grant', error_description: 'gone' }),
    'grant_refused',
    'sign-in refused (invalid_grant): gone',
  ],
  [
    json(403, { error_code: 'session_not_found', msg: 'no' }),
    'grant_refused',
    'sign-in refused (session_not_found): no',
  ],
  [json(500, { error: 'invalid_grant' }), 'transient', 'the sign-in service answered 500 invalid_grant: invalid_grant'],
  [json(401, { hint: 'key' }), 'transient', 'the sign-in service answered 401 401: {"hint":"key"}'],
  [json(200, {}), 'transient', 'the token response carried no access token'],
  [{ ...json(200, {}), body: '{"a' }, 'transient', 'the sign-in service answered 200 with unreadable JSON'],
  [
    { ...json(400, { error: 'invalid_grant' }), contentType: '' },
    'transient',
    'the sign-in service answered 400 with no content type',
  ],
])('the response %j to a renewal is %s', (response, code, message) => {
  // The same `invalid_grant` is final with status 400 but transient with 500, or when the content
  // type is not JSON.
  expect(() => tokensFrom(response, 'refresh_token', 0)).toThrow(expect.objectContaining({ code, message }))
})

test.each([
  ['{"error":"b","msg":"a"}', 'a'],
  ['{"error_description":"","error_message":"a"}', 'a'],
  ['{"code":400}', null],
  ['<html>', null],
])('the error in %s is %s', (body, sentence) => {
  // The order of the names decides, not the order in the body: `msg` goes before `error`. An empty
  // text is passed over, and a numeric `code` is no text.
  expect(oauthErrorFromBody(body)).toBe(sentence)
})
