import { useHostHook } from '@quendal/kit/host-hook'
import { readHostCapability } from '../../host/store'
import { bindHostComponent, bindHostHook } from './bind'
import { no, nothing, nothingLater, Wrapper } from './fallbacks'

export const KindDataGate = bindHostComponent('KindDataGate', Wrapper, 'kind data shows as written')
export const KindRecordChrome = bindHostComponent(
  'KindRecordChrome',
  Wrapper,
  'kind records show without record chrome',
)
/**
 * Its name is not a hook's, so the host is asked at each call, and a throw counts as false.
 */
export const kindHasRecordChrome = bindHostHook('kindHasRecordChrome', no, 'kind records show without record chrome')
export const KindFixItBar = bindHostComponent('KindFixItBar', undefined, 'no fix-it bar on broken kinds')
export const KindViewTools = bindHostComponent(
  'KindViewTools',
  undefined,
  'no my-view / organization / everyone options on drawn shapes',
)
export const KindChatControls = bindHostComponent(
  'KindChatControls',
  // A host without these controls still gets the header row that they would stand around.
  ({ children }) => children,
  'kinds in chat keep the header row and its tools',
)
export const OrvekJson = bindHostComponent('OrvekJson', undefined, 'JSON shows as a plain code block')

/**
 * Goes to `useHostHook` directly, past the warning in `resolve`, so a host without it is not told.
 * A null answer becomes undefined.
 */
export const useKindFullScreenHost = () =>
  useHostHook(() => readHostCapability('app')?.useKindFullScreenHost, nothing)() ?? undefined

export const CopyButtons = bindHostComponent('CopyButtons', undefined, 'no copy menu on rendered content')
export const IconInputWithValidation = bindHostComponent('IconInputWithValidation', undefined, 'no icon picker')

export const loadExportTargets = bindHostHook('loadExportTargets', nothingLater, 'no workbook export')
export const loadSendToGoogle = bindHostHook('loadSendToGoogle', nothingLater, 'no Google Sheets export')
export const announceProposedGoogleWrite = bindHostHook(
  'announceProposedGoogleWrite',
  nothing,
  'no Google Sheets export',
)
export const isProposedGoogleWrite = bindHostHook('isProposedGoogleWrite', no, 'no Google Sheets export')
