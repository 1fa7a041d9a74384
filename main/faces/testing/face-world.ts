import { join } from 'node:path'
import { temporaryFolder } from '@quendal/testing/temporary-folder'
import type { WindowLayer } from '@quendal/window-layer/port'
import { FaceFiles, makeFaceDrawings } from '..'

/** A window, a drawer and face files in a folder that does not exist yet. */
export function faceWorld(layer: WindowLayer) {
  const drawer = makeFaceDrawings(layer)
  const folder = join(temporaryFolder(), 'icons')
  const files = new FaceFiles(folder, { drawSvg: drawer.drawSvg, pictures: layer.pictures })
  const window = layer.windows.create({ title: 'An app', contentSize: { width: 1200, height: 800 } })
  return { ...drawer, folder, files, window }
}
