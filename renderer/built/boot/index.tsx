import { onPersonChange } from '@quendal/auth/custody'
import type { BuiltBridge } from '@quendal/bridges/contract'
import { keepPageBuiltins } from '@quendal/code-runtime/source-gate/page-builtins'
import { PAGE_DATABASE_ADDRESS, takeCompanyAppBridge } from '@quendal/data'
import { ClipboardFallbackHost, ConfirmDialogHost } from '@quendal/design-system/dialog-hosts'
import { setTapTargetLinkComponent } from '@quendal/design-system/link-slot'
import { NoticeHost } from '@quendal/design-system/notice-cards'
import { setComputerFormats } from '@quendal/kit/format-time'
import { formatsInAddress } from '@quendal/kit/format-time/formats-in-address'
import { runOwnScriptsOnly } from '@quendal/kit/own-scripts'
import { PrintViewHost } from '@quendal/print/view'
import { startPage } from '../../start-page'
import { OfflineBanner } from '../offline-banner'
import { installOfflineKeep } from '../offline-keep'
import { PagesNotice } from '../pages-notice'
import { offerRecordTypes } from '../record-types'
import { BuiltRoot } from './built-root'
import { followColorScheme } from './color-scheme'
import { keepPastedNumbersApart } from './pasted-columns'
import { copyPressedPhones } from './phone-links'
import { installSignInWatch } from './sign-in-watch'

/** Runs once, when the page's entry loads. */
export function bootBuiltPage(): void {
  runOwnScriptsOnly()
  setComputerFormats(formatsInAddress(location.search))
  const bridge = takeCompanyAppBridge<BuiltBridge>()
  if (bridge) {
    installOfflineKeep(bridge, PAGE_DATABASE_ADDRESS)
    // Around the offline keep, so that it sees what the network answered.
    installSignInWatch(bridge)
    offerRecordTypes()
    // The desktop process draws the page again after a press on Sign In or Sign Out. A session that ended elsewhere, or
    // that another person's has replaced, only shows when the page next asks for it.
    onPersonChange(() => void bridge.reload())
  }
  // Nothing that an organization has stored runs before this.
  keepPageBuiltins()
  followColorScheme()
  copyPressedPhones()
  keepPastedNumbersApart()
  // The company page hears every press in it, so a link needs nothing of its own to lead to another page.
  setTapTargetLinkComponent(({ prefetch: _, ...props }) => <a {...props} />)
  startPage(
    <>
      <OfflineBanner />
      <BuiltRoot />
      <PagesNotice />
      <ConfirmDialogHost />
      <ClipboardFallbackHost />
      <PrintViewHost />
      <NoticeHost />
    </>,
  )
}
