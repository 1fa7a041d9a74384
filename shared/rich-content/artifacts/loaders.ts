// Where the view of each type of artifact lies. Most belong to later packages, whose views draw rich content in turn, so
// they are loaded here and nowhere else.

import type { ComponentType } from 'react'
import type { ArtifactProps } from './data'
import type { ArtifactType } from './types/list'

type LoadArtifact = () => Promise<{ default: ComponentType<ArtifactProps> }>

/** A new view is the default export of its folder in `shared/artifacts`, and a line here. */
export const PACKAGE_RENDERER_LOADERS: Readonly<Record<ArtifactType, LoadArtifact | undefined>> = {
  flashcards: () => import('@quendal/artifacts/flashcards'),
  quiz: () => import('@quendal/artifacts/quiz'),
  presentation: () => import('@quendal/artifacts/presentation'),
  timeline: () => import('@quendal/artifacts/timeline'),
  research: () => import('@quendal/artifacts/research'),
  resources: () => import('@quendal/artifacts/resources'),
  progress: () => import('@quendal/artifacts/progress'),
  troubleshooting: () => import('@quendal/artifacts/troubleshooting'),
  'decision-tree': () => import('@quendal/artifacts/decision-tree'),
  comparison: () => import('@quendal/artifacts/comparison'),
  diagram: () => import('@quendal/diagrams/diagram-artifact'),
  recipe: () => import('@quendal/artifacts/recipe'),
  math_problem: () => import('@quendal/artifacts/math-problem'),
  mermaid: () => import('@quendal/diagrams/mermaid/artifact'),
  svg: () => import('@quendal/artifacts/svg'),
  chart: () => import('@quendal/artifacts/chart'),
  map: () => import('@quendal/artifacts/map'),
  stats: () => import('@quendal/artifacts/stats'),
  diff: () => import('@quendal/artifacts/diff'),
  questionnaire: () => import('@quendal/artifacts/questionnaire'),
  tasks: () => import('@quendal/artifacts/tasks'),
  html: () => import('../html/html-artifact'),
  react: () => import('../code/react-artifact'),
  table: () => import('@quendal/artifacts/table'),
  transcript: () => import('@quendal/artifacts/transcript'),
  structured_info: () => import('@quendal/artifacts/structured-info'),
  tree: () => import('@quendal/artifacts/tree'),
  iframe: () => import('../html/iframe-artifact'),
  code: () => import('../code/code-artifact'),
  image: () => import('@quendal/artifacts/image'),
  visual_map: () => import('@quendal/diagrams/visual-map/artifact'),
  markdown: () => import('@quendal/artifacts/markdown'),
  kind_value: () => import('@quendal/artifacts/kind-value'),
}

/** They read values as the views do. */
export const loadWriters = () => import('@quendal/artifacts/in-words')
