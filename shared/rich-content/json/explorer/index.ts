// Walks into JSON values level by level, and keeps the paths that a person saves.
export { RawJsonExplorer, type RawJsonExplorerProps } from './raw-json-explorer'
