import { SignInError } from '@quendal/auth/sign-in-error'
import { expect, test } from 'vitest'
import { codeProblemOf, createAccountProblemOf, passwordProblemOf } from './problems'

test.each([
  [400, 'invalid_grant', 'wrong', 'invalid_grant'],
  [429, 'user_not_found', 'wrong', 'user_not_found'],
  [429, '', 'wait', '429'],
  [400, 'over_request_rate_limit', 'wait', 'over_request_rate_limit'],
  [503, '', 'unavailable', '503 no answer'],
  [500, 'oops', 'failed', '500 oops'],
  [200, '', 'failed', '200 no answer'],
])('a password answered %i "%s" is %s', (status, code, problem, detail) => {
  expect(passwordProblemOf({ status, code })).toEqual({ ok: false, problem, detail })
})

test.each([
  [422, 'email_exists', 'exists', 'email_exists'],
  [429, undefined, 'wait', '429'],
  [422, 'weak_password', 'weak', 'its words'],
  [400, 'validation_failed', 'email', 'validation_failed'],
  [500, undefined, 'failed', 'its words'],
])('a sign-up refused with %i %s is %s', (status, code, problem, detail) => {
  const refusal = new SignInError('sign-up', 'its words', status, code)
  expect(createAccountProblemOf(refusal)).toEqual({ ok: false, problem, detail })
})

test.each([
  [403, 'over_email_send_rate_limit', true, 'wait'],
  [422, 'weak_password', true, 'weak'],
  [400, 'unavailable', true, 'unavailable'],
  [504, '', true, 'unavailable'],
  [400, 'invalid_credentials', false, 'wrong'],
  [403, '', true, 'expired'],
  [401, '', true, 'failed'],
])('a code answered %i "%s" (outlived: %s) is %s', (status, code, outlived, problem) => {
  expect(codeProblemOf({ status, code }, outlived)).toBe(problem)
})
