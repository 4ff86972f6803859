import { readdirSync } from 'node:fs'
import vue from 'eslint-plugin-vue'
import { defineConfig } from 'eslint/config'
import typescript from 'typescript'
import ts from 'typescript-eslint'

/** From the lowest up. A layer imports nothing from those after it. */
const layers = ['app', 'records', 'device', 'services', 'look', 'controls', 'flows', 'trips', 'shell', 'components']

/** The rooms of the roles. What two of them need stands in a layer below. */
const roles = readdirSync('src/components')

/**
 * Two rules need the types of the whole project. For them a component is its script, which is what the linter hands
 * over of it: where the file held anything else, each of them would have the project read anew, for a minute in all.
 */
const { readFile } = typescript.sys
typescript.sys.readFile = (path, encoding) => {
  const text = readFile(path, encoding)
  return path.endsWith('.vue') ? (/<script[^>]*>([^]*?)<\/script>/.exec(text ?? '')?.[1] ?? '') : text
}

export default defineConfig(
  { ignores: ['www/', '.cache/', 'android/', 'ios/'] },
  ...ts.configs.recommended,
  ...vue.configs['flat/recommended'],
  { files: ['**/*.vue'], languageOptions: { parserOptions: { parser: ts.parser } } },
  {
    files: ['**/*.ts', '**/*.vue'],
    languageOptions: { parserOptions: { projectService: true, extraFileExtensions: ['.vue'] } },
    rules: {
      '@typescript-eslint/no-floating-promises': 'error',
      '@typescript-eslint/only-throw-error': 'error',
    },
  },
  {
    rules: {
      eqeqeq: 'error',
      'no-undef': 'off', // the type check knows
      '@typescript-eslint/no-unused-vars': ['error', { argsIgnorePattern: '^_', varsIgnorePattern: '^_' }],
      // Formatting is the formatter's.
      'vue/multiline-html-element-content-newline': 'off',
      'vue/max-attributes-per-line': 'off',
      'vue/singleline-html-element-content-newline': 'off',
      'vue/html-self-closing': 'off',
      'vue/html-closing-bracket-newline': 'off',
      'vue/html-indent': 'off',
      'vue/first-attribute-linebreak': 'off',
      'vue/multi-word-component-names': 'off',
      'vue/require-default-prop': 'off',
      'vue/attributes-order': 'off',
    },
  },
  ...layers.slice(0, -1).map((layer, i) => ({
    files: [`src/${layer}/**`],
    ignores: ['**/*.test.ts'],
    rules: { 'no-restricted-imports': ['error', { patterns: layers.slice(i + 1).map(name => `@/${name}/*`) }] },
  })),
  // The development server's: records below, then what changes them, then what answers.
  ...[
    ['data', ['**/operations/*', '**/actions/*', '**/container-actions/*']],
    ['actions', ['**/operations/*']],
    ['container-actions', ['**/operations/*']],
  ].map(([folder, patterns]) => ({
    files: [`server/${folder}/**`],
    rules: { 'no-restricted-imports': ['error', { patterns }] },
  })),
  {
    files: ['src/**'],
    ignores: ['**/*.test.ts'],
    rules: {
      'no-restricted-properties': [
        'error',
        ...['toSorted', 'toReversed', 'toSpliced'].map(property => ({ property, message: 'iOS 15 does not have it.' })),
      ],
    },
  },
  {
    files: ['src/**'],
    ignores: ['src/services/**', '**/*.test.ts'],
    rules: {
      'no-restricted-syntax': [
        'error',
        {
          selector: 'ImportSpecifier[imported.name="underOverlay"]',
          message: '`attempt` and `read` wait under the overlay and know who has left; a loader takes `whileLoading`.',
        },
      ],
    },
  },
  ...roles.map(role => ({
    files: [`src/components/${role}/**`],
    ignores: ['**/*.test.ts'],
    rules: {
      'no-restricted-imports': [
        'error',
        {
          patterns: [
            {
              regex: `(@/components|\\.\\.)/(${roles.filter(other => other !== role).join('|')})/`,
              message: 'What several roles need stands in trips/ or flows/.',
            },
          ],
        },
      ],
    },
  })),
)
