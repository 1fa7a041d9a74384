/** The next newer template of each that has been replaced. Companies' stored pages may still name the old one. */
export const TEMPLATE_LINEAGE: Readonly<Record<string, string>> = { workspace: 'workspace-v2' }
