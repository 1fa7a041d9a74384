/*
 * Gives the shared sign-in page its wording for confirming an address.
 */
import { SignInPage } from './pieces/sign-in-page'

export default function VerifyEmail() {
  return <SignInPage title="Confirm your email address" line="Enter the code that we have sent you." />
}
