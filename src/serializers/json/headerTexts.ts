import { FOLLOWING } from '@/model/sections'
import type { FollowingField, SectionHeader } from '@/model/types'

/** A header as a file has it: with what it has taken over, since versions that know no `typed` may write there too. */
type StoredHeader = SectionHeader & { followed?: Partial<Record<FollowingField, string>> }

export function toStoredHeader({ typed, ...header }: SectionHeader): StoredHeader {
  if (!typed) return header
  const followed = FOLLOWING.filter((field) => !typed.includes(field)).map((field) => [field, header[field]])
  return { ...header, followed: Object.fromEntries(followed) as StoredHeader['followed'] }
}

export function fromStoredHeader({ followed, ...header }: StoredHeader): SectionHeader {
  return followed
    ? { ...header, typed: FOLLOWING.filter((field) => header[field] !== followed[field]) }
    : header
}
