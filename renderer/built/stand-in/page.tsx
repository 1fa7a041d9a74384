// What the built form shows until apps are drawn in it: everything that a built page can get from the application.
import type { BuiltBridge } from '@quendal/bridges/contract'
import { connectPage } from '@quendal/data'
import { useCallback } from 'react'
import { KitText } from '../../kit/text'
import { Account } from './account'
import { Address } from './address'
import { BridgeOperations } from './bridge-operations'
import { Parts } from './parts'
import { Projects } from './projects'
import { useAnswer } from './use-answer'

export function StandInPage({ bridge }: { bridge: BuiltBridge }) {
  const connected = useAnswer(useCallback(() => connectPage(bridge), [bridge]))
  const connection = connected.at === 'answered' ? connected.value : null
  return (
    <main className="mx-auto flex max-w-4xl flex-col gap-7 px-6 pt-10 pb-20">
      <header className="flex flex-col gap-1">
        <KitText as="h1" variant="title-1">
          Built version
        </KitText>
        <KitText as="p" tone="secondary">
          This page is drawn from files on this computer. For the app itself, choose File, then Open Quick Version.
        </KitText>
      </header>
      <div className="grid grid-cols-[repeat(auto-fit,minmax(min(20rem,100%),1fr))] gap-x-6 gap-y-7">
        <Account bridge={bridge} connected={connected} />
        <Projects connection={connection} />
        <Address bridge={bridge} />
        <Parts />
      </div>
      <BridgeOperations bridge={bridge} connection={connection} />
    </main>
  )
}
