import { clientLazy } from '@quendal/kit/lazy'
import { stringOrEmpty } from '@quendal/kit/unknown-value'
import { PlainCode } from '@quendal/rich-content/blocks/plain-faces/plain-code'
import { StagedTurnHold } from '@quendal/rich-content/blocks/staged-reveal/turn-hold'
import { loadBareCodeBlock } from '@quendal/rich-content/late-parts'
import { BARE_HOST_ATTRS } from '../../host/missing'
import { useHostCapability } from '../../host/store'
import type { AppCanvas, AttachedCodeBlockProps } from './app-record'
import { bindHostComponent, bindHostHook } from './bind'
import { no, nothing } from './fallbacks'

export const useFindHtmlPage = bindHostHook('useFindHtmlPage', nothing, 'a shown html page cannot be found again')
export const usePublishHtmlPage = bindHostHook('usePublishHtmlPage', nothing, 'html pages cannot be shown as a page')
/**
 * An object and not a function, so it is read straight from the capability. Callers must expect
 * undefined.
 */
export const useHtmlPageService = () => useHostCapability('app')?.HTMLPageService

/**
 * One frozen object for all callers: it stays the same from draw to draw, so effects that depend
 * on it don't run again, and no caller can change it for the others.
 */
const NO_CANVAS: AppCanvas = Object.freeze({
  open: no,
  close: nothing,
  clear: nothing,
  update: nothing,
  isCanvasAvailable: false,
})
const UNREACHABLE = Object.freeze({ isCanvasAvailable: false, ensureCanvasReachable: no })
/**
 * Resolves to false and doesn't reject, so a caller that awaits it reads "not opened" and needs no
 * special case.
 */
const OPENS_NOTHING = Object.freeze({ openArtifact: () => Promise.resolve(false), busy: false, lastResult: null })
const NOT_SHOWN = Object.freeze({ isVisible: false, closeIfVisible: no })

export const useCanvas = bindHostHook('useCanvas', () => NO_CANVAS, 'nothing opens in a canvas')
export const useCanvasOpenGuard = bindHostHook('useCanvasOpenGuard', () => UNREACHABLE, 'nothing opens in a canvas')
export const useOpenArtifactInCanvas = bindHostHook(
  'useOpenArtifactInCanvas',
  () => OPENS_NOTHING,
  'nothing opens in a canvas',
)
export const reportCanvasOpenDrop = bindHostHook('reportCanvasOpenDrop', no, 'canvas drops are not reported')
export const useArtifactContentToggle = bindHostHook(
  'useArtifactContentToggle',
  () => NOT_SHOWN,
  'the open-in-canvas button never shows pressed',
)

/**
 * No hook, although bound in the same way: the host is looked up at every call, so a type unknown
 * before the registration is found after it.
 */
export const getArtifactDef = bindHostHook('getArtifactDef', nothing, 'no artifact types are known')
export const resolveArtifactDef = bindHostHook('resolveArtifactDef', nothing, 'no artifact types are known')
export const hasArtifactRenderer = bindHostHook('hasArtifactRenderer', no, 'no artifact renderers are known')
export const preloadArtifact = bindHostHook('preloadArtifact', nothing, "an artifact's code loads when it first draws")
export const ArtifactCard = bindHostComponent('ArtifactCard', undefined, 'artifact blocks read as text')
export const ArtifactTasksTracker = bindHostComponent(
  'ArtifactTasksTracker',
  undefined,
  'saved checklists cannot be converted to tasks',
)
export const TableArtifactSaved = bindHostComponent('TableArtifactSaved', undefined, 'saved tables read as text')
export const ArtifactDebugStrip = bindHostComponent('ArtifactDebugStrip', undefined, 'no artifact debug strip')

export const ArtifactVersionHistory = bindHostComponent(
  'ArtifactVersionHistory',
  undefined,
  'saved artifacts show no version history',
)

/**
 * Shows the code itself while the real block loads, so it can be read at once. Language and code
 * are checked because either may not be text; an empty language reads as `code`.
 */
function LoadingCode({ code, language }: AttachedCodeBlockProps) {
  return (
    <div {...BARE_HOST_ATTRS} data-code-block-loading="" className="rounded-lg bg-fill-secondary">
      <StagedTurnHold />
      <div data-block-header="" className="px-3 pt-2 font-mono text-footnote text-label-secondary">
        {stringOrEmpty(language) || 'code'}
      </div>
      <pre className="overflow-x-auto px-3 py-2 font-mono text-code">{stringOrEmpty(code)}</pre>
    </div>
  )
}

const BareCodeBlock = clientLazy(loadBareCodeBlock, { placeholder: LoadingCode, missing: PlainCode })

function PackageCodeBlock(props: AttachedCodeBlockProps) {
  // These four are named only to keep them from the package's block. A property added to the type
  // later passes through unless it is named here too.
  const { conversationId, messageId, existingArtifactId, extraMenuItems, ...code } = props
  return <BareCodeBlock {...code} />
}

export const CodeBlockWithContextAttach = bindHostComponent(
  'CodeBlockWithContextAttach',
  PackageCodeBlock,
  'code blocks render without the attach-to-context action',
)

export const useOpenConvertToShapeWindow = bindHostHook(
  'useOpenConvertToShapeWindow',
  nothing,
  'no convert-to-shape window',
)
export const useOpenSmartCodeEditorWindow = bindHostHook(
  'useOpenSmartCodeEditorWindow',
  nothing,
  'no code editor window',
)
export const useOpenTableViewerWindow = bindHostHook('useOpenTableViewerWindow', nothing, 'no table viewer window')
export const useSaveAndOpenInCodeEditor = bindHostHook(
  'useSaveAndOpenInCodeEditor',
  nothing,
  'code cannot be saved to files',
)
export const useOpenOverlay = bindHostHook('useOpenOverlay', nothing, 'no overlays open')
