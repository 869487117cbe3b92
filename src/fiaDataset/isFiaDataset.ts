import { fieldsOf } from '@/utils/data/unknownFields'

/** Tells an FIA rally dataset from other JSON documents. */
export function isFiaDataset(parsed: unknown): boolean {
  const { information, stages } = fieldsOf(parsed)
  return typeof fieldsOf(information).eventName === 'string' && Array.isArray(stages)
}
