import { DEMO_PEOPLE } from '@quendal/local-platform/demo'
import { sharedPlatform } from '@quendal/local-platform/testing/shared-platform'
import { benchmark } from '@quendal/testing/benchmark'
import { quickSignInOn } from '../sign-in/testing/on-platform'

const platform = await sharedPlatform()

benchmark('Sign-in: the app list', async (row) => {
  const { signIn, signInAs } = quickSignInOn(platform)
  await signInAs(DEMO_PEOPLE.ada)
  await platform.control.clearRequests()
  const lists = await Promise.all([signIn.myApps(), signIn.myApps(), signIn.myApps()])
  if (lists.includes(null)) throw new Error('the list was not read')
  row('requests for three callers at once', (await platform.control.requests()).length, 1)
})
