/*
 * A program for tests on Windows, which can start only real programs, not scripts. It runs the command line that is
 * appended to its own file, and passes its own arguments on. "place-program.ts" appends the command line as UTF-8, and
 * its length in the last four bytes. Built by:
 *
 *   x86_64-w64-mingw32-gcc -Os -s -nostdlib -fno-asynchronous-unwind-tables -Wl,--no-insert-timestamp \
 *     -e start -o stand-in.exe stand-in.c -lkernel32
 */
#include <windows.h>

static WCHAR self[32768], line[65536];
static char text[32768];

static void end_if(BOOL failed, UINT code) {
  if (failed) ExitProcess(code);
}

/* Returns the end of the command line, where the arguments are appended. */
static WCHAR *read_line(void) {
  DWORD length = 0, read = 0;
  GetModuleFileNameW(NULL, self, 32768);
  HANDLE file = CreateFileW(self, GENERIC_READ, FILE_SHARE_READ | FILE_SHARE_DELETE, NULL, OPEN_EXISTING, 0, NULL);
  end_if(file == INVALID_HANDLE_VALUE, 97);
  SetFilePointer(file, -4, NULL, FILE_END);
  ReadFile(file, &length, 4, &read, NULL);
  end_if(length == 0 || length > sizeof text, 98);
  SetFilePointer(file, -4 - (LONG)length, NULL, FILE_END);
  ReadFile(file, text, length, &read, NULL);
  CloseHandle(file);
  return line + MultiByteToWideChar(CP_UTF8, 0, text, length, line, 32768);
}

/* Everything after this program's name, which may contain spaces even without quotes. */
static const WCHAR *own_arguments(void) {
  const WCHAR *rest = GetCommandLineW();
  BOOL is_quoted = FALSE;
  int at = 0;
  while (self[at] && rest[at] == self[at]) at++;
  if (!self[at]) return rest + at;
  for (; *rest && (is_quoted || (*rest != ' ' && *rest != '\t')); rest++) is_quoted ^= *rest == '"';
  return rest;
}

void start(void) {
  static JOBOBJECT_EXTENDED_LIMIT_INFORMATION limits;
  static STARTUPINFOW how;
  PROCESS_INFORMATION program;
  DWORD code;

  WCHAR *end = read_line();
  lstrcpyW(end, own_arguments());
  how.cb = sizeof how;
  how.dwFlags = STARTF_USESTDHANDLES;
  how.hStdInput = GetStdHandle(STD_INPUT_HANDLE);
  how.hStdOutput = GetStdHandle(STD_OUTPUT_HANDLE);
  how.hStdError = GetStdHandle(STD_ERROR_HANDLE);
  end_if(!CreateProcessW(NULL, line, NULL, NULL, TRUE, CREATE_SUSPENDED, NULL, NULL, &how, &program), 99);

  /* If this program is killed, the program that it runs must end, too. */
  HANDLE job = CreateJobObjectW(NULL, NULL);
  limits.BasicLimitInformation.LimitFlags = JOB_OBJECT_LIMIT_KILL_ON_JOB_CLOSE | JOB_OBJECT_LIMIT_SILENT_BREAKAWAY_OK;
  SetInformationJobObject(job, JobObjectExtendedLimitInformation, &limits, sizeof limits);
  AssignProcessToJobObject(job, program.hProcess);
  ResumeThread(program.hThread);

  WaitForSingleObject(program.hProcess, INFINITE);
  GetExitCodeProcess(program.hProcess, &code);
  ExitProcess(code);
}
