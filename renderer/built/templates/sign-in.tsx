/*
 * Hands the whole screen to SignInPage and passes it no props.
 */
import { SignInPage } from './pieces/sign-in-page'

export default function SignInScreen() {
  return <SignInPage />
}
