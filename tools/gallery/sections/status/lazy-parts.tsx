/*
 * Loads parts on demand to show a lazy component waiting, arriving and failing. Each `Trial` makes
 * its part when its button is pressed; the part's loader then counts its own attempts, so retries
 * move it towards success.
 */
import { Button } from '@quendal/design-system/control-button'
import { BusyGlyph } from '@quendal/design-system/press'
import { isOffline } from '@quendal/kit/chunk-loading'
import { clientLazy } from '@quendal/kit/lazy'
import { type ComponentType, useState } from 'react'
import { Example } from '../../example'

export const title = 'Lazy parts'

const Arrived = () => <p role="status">The part is here.</p>
const Waiting = () => <BusyGlyph label="Loading" className="size-icon" />

/** A part whose first loads fail as the engine's own do, and every load while the network is off. */
function partThatFails(times: number): ComponentType {
  let asked = 0
  const load = async () => {
    await new Promise((resolve) => setTimeout(resolve, 600))
    // The count rises before the test, also when offline. With `times` 2, attempts 1 and 2 throw
    // and the third passes; with 0 the first passes, provided the network is on.
    if (++asked <= times || isOffline()) throw new TypeError('Importing a module script failed.')
    return Arrived
  }
  return clientLazy(load, { loading: Waiting })
}

function Trial({ failures, ...example }: { failures: number; title: string; note: string }) {
  // A component is itself a function, and `setPart` would call a bare function as an updater;
  // hence the wrapping arrow. Each press makes a new component type with a fresh count, so React
  // mounts it anew.
  const [Part, setPart] = useState<ComponentType>()
  return (
    <Example {...example} className="gap-3">
      <Button onClick={() => setPart(() => partThatFails(failures))}>Load</Button>
      {Part && <Part />}
    </Example>
  )
}

export default function LazyParts() {
  return (
    <>
      <Trial failures={0} title="Arrives" note="With the network off it waits, and arrives when the network is back." />
      <Trial
        failures={2}
        title="Fails twice"
        note="Its place stays empty until the second retry, some seven seconds later."
      />
    </>
  )
}
