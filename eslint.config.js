import eslint from '@eslint/js';
import angular from 'angular-eslint';
import { defineConfig } from 'eslint/config';
import tseslint from 'typescript-eslint';
import { borders } from './tools/lint-borders.mjs';

/**
 * Calls that return the selected employee. In a service that a form has called, that is the form's
 * employee until the first `await`, and the one in the page's header afterwards.
 */
const EMPLOYEE_READ =
  'CallExpression[callee.property.name=/^(getSelectedOrOwn|getCurrentSelectedColaborador|employee)$/]';

export default defineConfig(
  { ignores: ['dist', '.angular', 'android', 'ios', 'test-results', 'playwright-report'] },
  {
    files: ['**/*.ts'],
    extends: [eslint.configs.recommended, tseslint.configs.recommended, tseslint.configs.stylistic],
    languageOptions: {
      parserOptions: {
        project: ['tsconfig.src.json', 'tsconfig.node.json'],
        tsconfigRootDir: import.meta.dirname,
      },
    },
    rules: {
      // Only these two rules need type information: each further one would slow lint down.
      '@typescript-eslint/no-floating-promises': 'error',
      '@typescript-eslint/only-throw-error': [
        'error',
        // A handler of hr-server may throw its reply.
        { allow: [{ from: 'file', name: 'Envelope', path: 'hr-server/route.ts' }] },
      ],
      // The screens' base classes have empty methods for subclasses to override.
      '@typescript-eslint/no-empty-function': 'off',
      '@typescript-eslint/no-unused-vars': [
        'error',
        { argsIgnorePattern: '^_', ignoreRestSiblings: true },
      ],
    },
  },
  {
    files: ['src/**/*.ts'],
    extends: [angular.configs.tsRecommended],
    processor: angular.processInlineTemplates,
    rules: { '@angular-eslint/no-output-on-prefix': 'off' },
  },
  {
    files: ['src/**/*.html'],
    extends: [angular.configs.templateRecommended, angular.configs.templateAccessibility],
    rules: {
      // The `kelEventBox` component gives its button content and a name by itself.
      '@angular-eslint/template/elements-content': ['error', { allowList: ['kelEventBox'] }],
    },
  },
  {
    files: ['src/**/*.ts'],
    ignores: ['**/*.spec.ts', '**/testing/**'],
    plugins: { tarvelo: { rules: { borders } } },
    rules: { 'tarvelo/borders': 'error' },
  },
  {
    files: ['src/**/*-service.ts'],
    rules: {
      'no-restricted-syntax': [
        'error',
        {
          selector: `BlockStatement > *:has(AwaitExpression) ~ * ${EMPLOYEE_READ}`,
          message: 'Read the employee before the first await: a save is about whom its form shows.',
        },
      ],
    },
  },
  {
    files: ['src/**/*.spec.ts'],
    rules: {
      'no-restricted-properties': [
        'error',
        ...['waitFor', 'waitUntil'].map((property) => ({
          ...{ object: 'vi', property },
          message: 'It gives up after a second: take waitFor from @testing/wait-for.',
        })),
      ],
    },
  },
);
