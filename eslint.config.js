import { dirname, relative, resolve } from 'node:path'
import vue from 'eslint-plugin-vue'
import { defineConfig } from 'eslint/config'
import typescript from 'typescript'
import ts from 'typescript-eslint'

/** From the lowest up. A layer imports nothing from those after it. */
const layers = ['app', 'records', 'device', 'services', 'look', 'controls', 'flows', 'trips', 'shell', 'components']

const src = resolve(import.meta.dirname, 'src')

/** Holds imports to the house's order, by where the files lie: no layer knows one above it, no role the room of another. */
const house = {
  create(context) {
    /** The layer of a file, and the role in whose room it stands. */
    const placeOf = file => {
      const [layer, role] = relative(src, file).split('/')
      return { layer: layers.indexOf(layer), role: layer === 'components' && role }
    }
    const own = placeOf(context.filename)
    function check({ source }) {
      if (!/^(@\/|\.)/.test(source?.value)) return
      const file = source.value.replace(/^@/, src)
      const other = placeOf(resolve(dirname(context.filename), file))
      if (other.layer > own.layer)
        context.report({
          node: source,
          message: `${layers[own.layer]}/ knows nothing of ${layers[other.layer]}/ above it.`,
        })
      if (own.role && other.role && own.role !== other.role)
        context.report({
          node: source,
          message: 'What several roles need stands in trips/, flows/ or another layer below.',
        })
    }
    return {
      ImportDeclaration: check,
      ExportNamedDeclaration: check,
      ExportAllDeclaration: check,
      ImportExpression: check,
    }
  },
}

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
  {
    files: layers.map(layer => `src/${layer}/**`),
    ignores: ['**/*.test.ts'],
    plugins: { own: { rules: { house } } },
    rules: { 'own/house': 'error' },
  },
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
)
