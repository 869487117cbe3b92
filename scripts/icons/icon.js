import { createHash } from 'node:crypto'

/**
 * @typedef {object} IconSource
 * @property {string} name
 * @property {string} drawing
 * @property {Record<string, unknown>} fields what the record says besides its identity
 * @property {string} [id] given where stored roadbooks know the icon already
 * @property {number} [legacyId]
 * @property {string} [key] a new icon's id is made from its key, else from its name: keep it when the name changes
 * @property {number} [order] place in the tab where it is not the next whole number
 * @property {boolean} [retired] an icon without a current version
 * @property {OldVersion[]} was earlier versions, newest first
 */

/**
 * An earlier version takes over its successor's fields but for those that it names; undefined
 * takes one away. One that is `alone` has no successor and no fields but its own.
 * @typedef {{ id?: string, name?: string, svg?: boolean, alone?: boolean } & Record<string, unknown>} OldVersion
 */

/**
 * What an icon says besides its name and drawing: the members of `IconSource` and any field of its record.
 * @typedef {Partial<Omit<IconSource, 'name' | 'drawing' | 'fields'>> & Record<string, unknown>} IconDetails
 */

/**
 * @param {string} name
 * @param {string} drawing
 * @param {IconDetails} [details]
 * @returns {IconSource}
 */
export function icon(name, drawing, { id, legacyId, key, order, retired, was = [], ...fields } = {}) {
  return { name, drawing, id, legacyId, key, order, retired, was, fields }
}

const hash = (/** @type {string} */ key) => createHash('sha256').update(`velmora icon ${key}`).digest()

/** A version 4 UUID that is the same in every build. @param {string} key */
export function idFor(key) {
  const bytes = hash(key)
  bytes[6] = (bytes[6] & 0x0f) | 0x40
  bytes[8] = (bytes[8] & 0x3f) | 0x80
  return bytes.toString('hex', 0, 16).replace(/^(.{8})(.{4})(.{4})(.{4})/, '$1-$2-$3-$4-')
}

/** Old roadbooks number their icons lower, so a new icon can never stand for one of theirs. */
export const legacyIdFor = (/** @type {string} */ key) => 900000000 + (hash(key).readUInt32BE(16) % 99999999)

/** @param {IconSource} source */
export const idOf = (source) => source.id ?? idFor(source.key ?? source.name)
