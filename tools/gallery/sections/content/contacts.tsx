/*
 * Draws e-mail addresses, phone numbers, postal addresses, links and social handles, first without
 * a host and then with one. The host in the third example is played by two local functions that
 * answer after a second, one for web search and one for checking addresses. The provider wraps
 * that example alone, so the values elsewhere on the page do not get these functions.
 */
import {
  AddressValue,
  ContactValue,
  ContactValuesHostProvider,
  EmailValue,
  PhoneValue,
  SocialHandleValue,
  SocialMark,
  UrlValue,
  type WebSearchStore,
} from '@quendal/design-system/contacts'
import { SOCIAL_PLATFORMS } from '@quendal/design-system/contacts/addresses'
import { Example } from '../../example'
import { tell } from '../../samples/peek-records'

export const title = 'Contact values'

const OFFICE = ['12 Harbour Street', 'Lisbon 1200-109', 'Portugal']

/** Finds nothing for a second, then three results and an answer. */
function pretendSearch(): WebSearchStore {
  // Each call starts its own clock, so every store made here goes through the searching phase
  // anew.
  const begun = Date.now()
  // Both answers are built once, outside get, so repeated reads return the same object until the
  // phase changes. A reader that compares snapshots by identity, as React's useSyncExternalStore
  // does, would see a change at every read if get built them afresh.
  const found = { phase: 'ready', count: 3, answer: 'Mara Lindqvist leads sales at Northwind.' }
  const searching = { phase: 'searching', count: null }
  return {
    get: () => (Date.now() - begun < 1000 ? searching : found),
    // The timer runs from the moment of subscribing, not from the start of the search. Someone who
    // subscribes 300 ms in is told at about 1300 ms, when get already returns the results. The
    // listener is called once, and the returned function cancels a call that is still due.
    subscribe(listener) {
      const timer = setTimeout(listener, 1000)
      return () => clearTimeout(timer)
    },
  }
}

/**
 * Waits before it decides, so a failure takes as long as a success. The test is case-sensitive: '1
 * Nowhere Lane' rejects, which is how the second address in the host example shows a failed check,
 * while other addresses come back in capitals as verified.
 */
async function pretendCheck(address: string) {
  await new Promise((resolve) => setTimeout(resolve, 1000))
  if (address.includes('Nowhere')) throw new Error('The check is offline.')
  return { status: 'verified', formatted: address.toUpperCase() }
}

export default function Contacts() {
  // The marks follow the keys of SOCIAL_PLATFORMS, so a platform added there appears here without
  // an edit.
  return (
    <>
      <Example title="In running text" className="max-w-prose">
        <p className="min-w-0">
          Write to <EmailValue email="mara@example.com" owner="Mara" />, call{' '}
          <PhoneValue phone="+1 310 555 1234 ext. 12" /> or visit <AddressValue address={OFFICE} owner="Northwind" />.
          More stands at <UrlValue url="https://www.example.com/about/" title="About us" /> and with{' '}
          <SocialHandleValue value="@mara" platform="x" followers={12_345} />.
        </p>
      </Example>
      <Example title="Broken, somebody else's, incomplete">
        <UrlValue url="example.com/gone" state="broken" />
        <SocialHandleValue value="https://github.com/mara" state="not-us" />
        <PhoneValue phone="555 12" />
        <ContactValue type="email" value="mara@example" />
      </Example>
      <Example title="With a host" note="It checks addresses and searches the web; nowhere it fails.">
        <ContactValuesHostProvider
          validateAddress={pretendCheck}
          searchWeb={tell('Search')}
          prefetchWebSearch={pretendSearch}
        >
          <AddressValue address={OFFICE} multiline />
          <AddressValue address="1 Nowhere Lane" />
          <EmailValue email="mara@example.com" />
        </ContactValuesHostProvider>
      </Example>
      <Example title="Without a card, and the marks">
        <EmailValue email="mara@example.com" peek={false} />
        <PhoneValue phone="+44 20 7946 0958" peek={false} state="broken" />
        {Object.keys(SOCIAL_PLATFORMS).map((platform) => (
          <SocialMark key={platform} platform={platform} />
        ))}
      </Example>
    </>
  )
}
