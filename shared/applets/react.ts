// The name under which applets import the kit.
// biome-ignore lint/performance/noReExportAll: the kit's index names each export by hand.
export * from './kit'
