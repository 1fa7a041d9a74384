import type { BuiltBridge } from '@quendal/bridges/contract'
import { useEffect, useState } from 'react'
import { KitButton } from '../../kit/button'
import { Row, Section } from './section'

const PARAMETERS = { applet: 'Applet', company: 'Company', path: 'Start' }

/** What the page was opened with, and the last link inside the app that the desktop process sent back to it. */
export function Address({ bridge }: { bridge: BuiltBridge }) {
  const [lastPath, setLastPath] = useState('')
  useEffect(() => bridge.onNavigate(setLastPath), [bridge])
  const query = new URLSearchParams(location.search)
  const link = (
    <KitButton size="sm" asChild>
      <a href="/portal/receipt-guide">Follow a Link</a>
    </KitButton>
  )
  return (
    <Section title="Address" action={link}>
      {Object.entries(PARAMETERS).map(([parameter, name]) => (
        <Row key={parameter} name={name} data-built-parameter={parameter}>
          {query.get(parameter)}
        </Row>
      ))}
      <Row name="Last link" data-built-navigated="">
        {lastPath}
      </Row>
    </Section>
  )
}
