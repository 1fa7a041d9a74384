/*
 * Shows the offline screen by itself. It takes no props, so there is one example and no state.
 */
import OfflineScreen from '../../../../renderer/built/boot/offline-screen'
import { Example } from '../../example'

export const title = 'A built page without a connection'

export default function BuiltOffline() {
  return (
    <Example title="While nobody can be asked who the person is, or what the app shows" className="block">
      <OfflineScreen />
    </Example>
  )
}
