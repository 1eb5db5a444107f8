import eslint from '@eslint/js';
import angular from 'angular-eslint';
import { defineConfig } from 'eslint/config';
import tseslint from 'typescript-eslint';
import { borders } from './tools/lint-borders.mjs';

/** While a form calls its service, its own person is selected. As soon as that waits, the header's is again. */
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
      // Only these two rules ask for types: each further one slows lint down.
      '@typescript-eslint/no-floating-promises': 'error',
      '@typescript-eslint/only-throw-error': [
        'error',
        // A handler of hr-server may throw its reply.
        { allow: [{ from: 'file', name: 'Envelope', path: 'hr-server/route.ts' }] },
      ],
      // The screen bases have empty steps for their subclasses to fill.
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
      // That component fills and names its own button.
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
