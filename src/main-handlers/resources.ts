import { isAbsolute, join, resolve, sep } from 'node:path'
import type { ResourceKind } from '@/api/platformAPI'

const KINDS: ResourceKind[] = ['icons', 'locales', 'lexicon', 'safety-icons', 'geodata']

export const isResourceKind = (kind: unknown): kind is ResourceKind => KINDS.includes(kind as ResourceKind)

/** The path inside the folder, or null when it would lead out of it. */
export function pathInside(folder: string, relativePath: unknown): string | null {
  if (typeof relativePath !== 'string' || isAbsolute(relativePath)) return null
  if (relativePath.split(/[\\/]/).includes('..')) return null
  const path = resolve(folder, relativePath)
  return path === folder || path.startsWith(folder + sep) ? path : null
}

/** A file of the program's own resources, or null when the kind or the path is none of them. */
export function resolveResource(
  resourcesFolder: string,
  kind: unknown,
  relativePath: unknown,
): string | null {
  return isResourceKind(kind) ? pathInside(join(resolve(resourcesFolder), kind), relativePath) : null
}
