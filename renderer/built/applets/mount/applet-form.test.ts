import type { AppletRecord } from '@quendal/applets/contract'
import { PRETEND_RECORD } from '@quendal/applets/kit/testing/pretend-host'
import { expect, test } from 'vitest'
import { appletFormOf } from './applet-form'

const layout = { kind: 'chat', job: 'note' } as const

test.for<[given: Partial<AppletRecord>, kind: string, where: string]>([
  [{ entry: 'app.tsx', files: { 'app.tsx': '' } }, 'component', 'applet:a@2'],
  [{ entry: 'Page.HTML', files: {} }, 'html', 'applet:a@2#html:Page.HTML'],
  [{ entry: 'gone.tsx', files: {}, layout }, 'layout', 'applet:a@2#layout:chat'],
  [{ entry: 'constructor', files: {}, layout }, 'layout', 'applet:a@2#layout:chat'],
  [{ entry: 'app.tsx', files: { 'app.tsx': '' }, layout }, 'component', 'applet:a@2'],
])('%j', ([given, kind, where]) => {
  expect(appletFormOf({ ...PRETEND_RECORD, id: 'a', version: 2, ...given })).toEqual({ kind, where })
})
