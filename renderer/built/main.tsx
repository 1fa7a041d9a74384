import { onPersonChange } from '@quendal/auth/custody'
import type { BuiltBridge } from '@quendal/bridges/contract'
import { companyAppBridge, PAGE_DATABASE_ADDRESS } from '@quendal/data'
import { startPage } from '../start-page'
import { OfflineBanner } from './offline-banner'
import { installOfflineKeep } from './offline-keep'
import { PagesNotice } from './pages-notice'
import { offerRecordTypes } from './record-types'
import { StandInPage } from './stand-in/page'

const bridge = companyAppBridge<BuiltBridge>()

if (bridge) {
  installOfflineKeep(bridge, PAGE_DATABASE_ADDRESS)
  offerRecordTypes()
  // The desktop process draws the page again after a press on Sign In or Sign Out. A session that ended elsewhere, or
  // that another person's has replaced, only shows when the page next asks for it.
  onPersonChange(() => void bridge.reload())
  startPage(
    <>
      <OfflineBanner />
      <StandInPage bridge={bridge} />
      <PagesNotice bridge={bridge} />
    </>,
  )
} else {
  startPage(
    <p role="alert" className="p-8 text-center text-label-secondary">
      This page runs inside the My Orvek app.
    </p>,
  )
}
