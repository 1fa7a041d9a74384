/*
 * Gives the shared sign-in page its wording for people who were invited.
 */
import { SignInPage } from './pieces/sign-in-page'

export default function AcceptInvitation() {
  return <SignInPage title="You are invited" line="Sign in with the email address that the invitation went to." />
}
