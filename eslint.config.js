/*
 * Sets the lint rules, and above all which folder may import from which. Three lists name the
 * modules of the page, the core and Node; wall turns a set of files and such lists into one
 * no-restricted-imports entry with a message that explains the ban. Test files are exempt from the
 * walls unless a caller passes other ignores.
 */
import vue from 'eslint-plugin-vue'
import tseslint from 'typescript-eslint'

/** What each side may import; the walls of docs/architecture.md. */
const page = [
  ...['stores', 'services', 'components', 'typing', 'page'].flatMap((room) => [`@/${room}`, `@/${room}/**`]),
  ...['@/toasts', '@/emitter', '@/configs/i18nPage', 'vue'],
]
/**
 * Barred from the pure code, the bridge and the page alike. The core's own wall leaves this list
 * out, as its files import each other.
 */
const core = ['@/background', '@/main-handlers/**', '@/runtime/**']
/**
 * The pattern node:* covers the prefixed form; a built-in that is imported by its bare name is
 * barred only if it is listed here.
 */
const node = ['node:*', 'fs', 'path', 'os', 'crypto', 'child_process']

/** @param {string[]} files @param {string[]} forbidden @param {string} message @param {string[]} [ignores] */
const wall = (files, forbidden, message, ignores = ['**/*.test.ts']) => ({
  files,
  ignores,
  rules: {
    'no-restricted-imports': ['error', { patterns: [{ group: forbidden, message }] }],
  },
})

/**
 * Order matters: where two entries set the same rule for a file, the later one replaces the
 * earlier one's options and doesn't add to them. Files in src/typing match two walls, so the last
 * repeats the core, Node and page patterns before it adds the components; placed earlier, it would
 * lose that ban. The limit on @/api for pure code uses the plugin's rule of another name, so it
 * stands beside the wall for the same files, and it lets type imports through.
 */
export default tseslint.config(
  { ignores: ['dist', 'node_modules', 'resources', 'test-results'] },
  ...tseslint.configs.recommended,
  ...vue.configs['flat/essential'],
  {
    files: ['**/*.vue'],
    languageOptions: { parserOptions: { parser: tseslint.parser } },
  },
  {
    rules: {
      '@typescript-eslint/no-explicit-any': 'error',
      '@typescript-eslint/no-unused-vars': 'off',
      '@typescript-eslint/consistent-type-imports': 'error',
      'vue/multi-word-component-names': 'off',
      'no-undef': 'off',
      eqeqeq: ['error', 'smart'],
    },
  },
  wall(
    ['src/model/**', 'src/serializers/**', 'src/utils/**', 'src/fiaDataset/**', 'src/types/**'],
    [...page, ...core, ...node],
    'Records and pure functions know neither the page, the core nor Node: take what is needed as an argument.',
  ),
  {
    files: ['src/model/**', 'src/serializers/**', 'src/utils/**', 'src/fiaDataset/**'],
    ignores: ['**/*.test.ts'],
    rules: {
      '@typescript-eslint/no-restricted-imports': [
        'error',
        {
          patterns: [
            {
              group: ['@/api/*'],
              allowTypeImports: true,
              message: 'What speaks with the system is a service.',
            },
          ],
        },
      ],
    },
  },
  wall(
    ['src/panorama/**'],
    [...page, ...core, ...node],
    'The panorama runs beside a foreign script: it knows nothing of the program.',
  ),
  wall(['src/api/**'], [...page, ...core, ...node], 'The bridge holds names and types only.'),
  wall(
    ['src/background.ts', 'src/main-handlers/**', 'src/runtime/**'],
    page,
    'The core never imports the page.',
  ),
  wall(
    ['src/main.ts', 'src/page/**'],
    [...core, ...node],
    'The page reaches the system through src/api only.',
  ),
  wall(
    ['src/stores/**', 'src/services/**', 'src/components/**', 'src/typing/**'],
    [...core, ...node, '@/page/**'],
    'The page stands above its parts: what both need lies below them. The system is reached through src/api only.',
  ),
  wall(
    ['src/typing/**'],
    [...core, ...node, '@/page/**', '@/components/**'],
    'What is typed is the same in every view.',
  ),
)
