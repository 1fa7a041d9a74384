import { lazyWithRecovery } from '@quendal/kit/lazy'
import { type ComponentType, Suspense, useState } from 'react'
import { KitButton } from '../../kit/button'
import { partArrived } from '../pages-notice'
import { Row, Section } from './section'

const CorePart = lazyWithRecovery(() => import('./core-part'))

const LeftOutPart = lazyWithRecovery(async () => {
  const part = await import('./left-out-part')
  partArrived()
  return part
})

export function Parts() {
  return (
    <Section title="Parts">
      <PartRow name="Came with the installer" label="Show Core Part" Part={CorePart} />
      <PartRow name="Fetched when needed" label="Show Left-Out Part" Part={LeftOutPart} />
    </Section>
  )
}

function PartRow({ name, label, Part }: { name: string; label: string; Part: ComponentType<object> }) {
  const [asked, setAsked] = useState(false)
  return (
    <Row name={name}>
      {asked ? (
        <Suspense>
          <Part />
        </Suspense>
      ) : (
        <KitButton size="sm" onClick={() => setAsked(true)}>
          {label}
        </KitButton>
      )}
    </Row>
  )
}
