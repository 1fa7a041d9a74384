/*
 * Gives the shared sign-in page its wording for a forgotten password.
 */
import { SignInPage } from './pieces/sign-in-page'

export default function ResetPassword() {
  return <SignInPage title="Choose a new password" line="We first send a code to your email address." />
}
