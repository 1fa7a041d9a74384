// The page of `npm run gallery`. It shows the list and the switches, and loads itself into a frame as the stage, so
// that the pieces get a viewport of their own: 320 px there are 320 px for media queries and overlays too.
import '@quendal/design-system/styles.css'
import { mergeClasses } from '@quendal/design-system/class-merger'
import { setClassMerger } from '@quendal/design-system/cn'
import { sendFingerPointers } from '@quendal/design-system/finger-pointers'
import { registerHostJson } from '@quendal/design-system/host-json'
import { messageOf } from '@quendal/kit/message-of'
import { OrvekJson } from '@quendal/rich-content/json/viewer'
import { Direction } from 'radix-ui'
import { StrictMode } from 'react'
import { createRoot } from 'react-dom/client'
import { applySwitches } from './apply-switches'
import { Gallery } from './gallery'
import { loadSections } from './section-list'
import { Stage } from './stage'
import { readSwitches, SwitchesContext } from './switches'

const query = new URLSearchParams(location.search)
const root = createRoot(document.querySelector('#root') ?? document.body)
setClassMerger(mergeClasses)
sendFingerPointers()
registerHostJson(OrvekJson)

if (query.has('stage')) {
  const switches = readSwitches(query)
  applySwitches(switches)
  // Before any section, since what is drawn without a host may keep its fallbacks.
  if (switches.host) (await import('./hosts')).playHost(switches.host)
  // Also before any section, since each section makes its store of records only once.
  if (switches.platform) {
    await (await import('./records-store')).connectRunningPlatform().catch((failure: unknown) => {
      document.body.textContent = `Run ./start first, and leave it open. ${messageOf(failure)}`
      throw failure
    })
  }
  const only = query.get('section')
  const sections = await loadSections(({ id }) => !only || id === only)
  root.render(
    <StrictMode>
      <SwitchesContext value={switches}>
        <Direction.Provider dir={switches.rightToLeft ? 'rtl' : 'ltr'}>
          <Stage sections={sections} />
        </Direction.Provider>
      </SwitchesContext>
    </StrictMode>,
  )
} else {
  root.render(<Gallery sections={await loadSections(() => true)} />)
}
