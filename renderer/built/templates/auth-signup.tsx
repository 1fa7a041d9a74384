/*
 * Gives the shared sign-in page its wording for a new account.
 */
import { SignInPage } from './pieces/sign-in-page'

export default function SignUp() {
  return <SignInPage title="Make an account" line="It takes your email address and a code that we send there." />
}
