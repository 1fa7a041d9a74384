/*
 * Offers a sign-out button that hands the work to the app bridge and stays disabled until the
 * bridge has answered or failed.
 */
import { companyAppBridge } from '@quendal/data'
import { Button } from '@quendal/design-system/button'
import { useState } from 'react'

/** Nothing on a page that cannot sign out by itself. */
export function PortalSignOut() {
  const [isBusy, setBusy] = useState(false)
  const bridge = companyAppBridge()
  // This return must stay below useState, because React needs the same hooks on each render.
  if (!bridge?.signOut) return null

  async function signOut() {
    setBusy(true)
    try {
      await bridge?.signOut?.()
    } catch (failure) {
      console.error('company-app: signing out failed', failure)
    } finally {
      setBusy(false)
    }
  }
  return (
    <Button data-portal-sign-out="" data-tap-target="" variant="outline" size="sm" disabled={isBusy} onClick={signOut}>
      Sign out
    </Button>
  )
}
