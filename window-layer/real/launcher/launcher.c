// Starts the copy in whose folder it lies: launch <arguments…>
// Where a package has put it, each version has a folder of its own, and it starts the one that "current" leads to.
// Node and the engine take longest of all that a start does, so this begins both at once. To a copy that runs already it
// hands the arguments, and neither is started. It stays until Node ends: a version that ends before anything of it stands on
// the screen could never fetch the update that mends it, so "resources/cannot-start" is run in its place.
#define _GNU_SOURCE
#include <errno.h>
#include <fcntl.h>
#include <limits.h>
#include <poll.h>
#include <signal.h>
#include <stdio.h>
#include <stdlib.h>
#include <string.h>
#include <sys/file.h>
#include <sys/prctl.h>
#include <sys/socket.h>
#include <sys/stat.h>
#include <sys/un.h>
#include <sys/wait.h>
#include <unistd.h>

// What the desktop process calls the same: see core/app/instance-lock.ts, begun-host.ts and start-watch.ts.
#define SOCKET_FILE "instance.socket"
#define TAKEN "taken"
#define BEGUN_HOST "COMPANY_APP_BEGUN_HOST"
#define START_WATCH "COMPANY_APP_START_WATCH"
#define HOST_PIPE 3

// How the one-file form names itself: see tools/packaging/one-file.sh.
#define ONE_FILE "COMPANY_APP_ONE_FILE"

// It stays the same from one program to the next, so that the lock of another folder takes the former's place.
#define LOCK 9
#define LOCK_PAUSE_US 20000
#define TRIES_FOR_A_LOCK 50

// After this the desktop process tries in its own way, and tells the person when the running copy is frozen. Both waits
// together are what the person waits for that sentence.
#define ANSWERS_WITHIN_MS 2000

static void path_in(char *path, const char *folder, const char *name) {
  // One that is too long for the system leads nowhere.
  if (snprintf(path, PATH_MAX, "%s/%s", folder, name) >= PATH_MAX) *path = 0;
}

// The running copy holds this lock until it ends, and meanwhile no other version clears its folder away.
static void hold(const char *folder) {
  int lock = open(folder, O_RDONLY | O_DIRECTORY);
  if (lock < 0) return;
  // Who clears old versions away has it for a moment. Any account can have it for ever, and must not keep the application
  // from opening.
  for (int tries = 0; flock(lock, LOCK_SH | LOCK_NB) != 0 && tries < TRIES_FOR_A_LOCK; tries++) usleep(LOCK_PAUSE_US);
  if (lock == LOCK) return;
  dup2(lock, LOCK);
  close(lock);
}

static int is_this_program(const char *path) {
  struct stat this, other;
  return stat("/proc/self/exe", &this) == 0 && stat(path, &other) == 0 && this.st_dev == other.st_dev &&
         this.st_ino == other.st_ino;
}

// Finds the folder that this program lies in.
static void find_folder(char *folder) {
  ssize_t length = readlink("/proc/self/exe", folder, PATH_MAX - 1);
  folder[length < 0 ? 0 : length] = 0;
  char *name = strrchr(folder, '/');
  if (name) *name = 0;
}

// Makes it the folder of the installed version, and holds that. Returns 0 where no package has put this program beside its
// versions.
static int find_version(char *folder, char **arguments) {
  char current[PATH_MAX], version[PATH_MAX], launch[PATH_MAX];
  path_in(current, folder, "current");
  if (!realpath(current, version)) return 0;
  // An update may lead it elsewhere before the lock is held.
  do hold(strcpy(folder, version));
  while (realpath(current, version) && strcmp(version, folder) != 0);
  // This is for the one copy that opened in place of a version that failed.
  unsetenv("COMPANY_APP_FAILED_VERSION");
  // While an update is being installed, this may be the next version's launcher, and know nothing of this one's Node.
  path_in(launch, folder, "launch");
  if (!is_this_program(launch)) execv(launch, arguments);
  return 1;
}

// Inherited from another program, it would make this copy take that program's file for its own, and update it.
static void name_one_file(void) {
  const char *file = getenv(ONE_FILE);
  if (file) setenv("APPIMAGE", file, 1);
  else unsetenv("APPIMAGE");
  unsetenv(ONE_FILE);
}

// Two lines that the packaging writes: the application's name, and that of its data folder.
static int read_identity(const char *folder, char *name, char *data_name, int size) {
  char path[PATH_MAX];
  path_in(path, folder, "resources/identity");
  FILE *file = fopen(path, "r");
  if (!file) return 0;
  int whole = fgets(name, size, file) && fgets(data_name, size, file);
  fclose(file);
  name[strcspn(name, "\n")] = data_name[strcspn(data_name, "\n")] = 0;
  return whole;
}

// Returns -1 also for a folder that other accounts can look into: one of them may have put a socket there, to hear of the
// person's links and to keep the application from opening. The desktop process closes such a folder first.
static int open_data_folder(const char *data_name) {
  const char *chosen = getenv("COMPANY_APP_USER_DATA"), *settings = getenv("XDG_CONFIG_HOME"), *home = getenv("HOME");
  char path[PATH_MAX];
  if (chosen && *chosen) snprintf(path, sizeof path, "%s", chosen);
  else if (settings && *settings) snprintf(path, sizeof path, "%s/%s", settings, data_name);
  else if (home && *home) snprintf(path, sizeof path, "%s/.config/%s", home, data_name);
  else return -1;
  int folder = open(path, O_PATH | O_DIRECTORY | O_CLOEXEC);
  struct stat found;
  if (folder < 0 || (fstat(folder, &found) == 0 && (found.st_mode & 077) == 0)) return folder;
  close(folder);
  return -1;
}

static void write_json(FILE *out, char **texts) {
  fputc('[', out);
  for (char **text = texts; *text; text++) {
    fputs(text == texts ? "\"" : ",\"", out);
    for (const unsigned char *c = (unsigned char *)*text; *c; c++) {
      if (*c < ' ' || *c == '"' || *c == '\\') fprintf(out, "\\u%04x", *c);
      else fputc(*c, out);
    }
    fputc('"', out);
  }
  fputc(']', out);
}

static int hand_over(int data_folder, char **arguments) {
  struct sockaddr_un address = {.sun_family = AF_UNIX};
  // The folder may lie deeper than such an address can say.
  snprintf(address.sun_path, sizeof address.sun_path, "/proc/self/fd/%d/" SOCKET_FILE, data_folder);
  int running = socket(AF_UNIX, SOCK_STREAM | SOCK_CLOEXEC, 0);
  int taken = 0;
  if (running >= 0 && connect(running, (struct sockaddr *)&address, sizeof address) == 0) {
    char *text = NULL, answer[sizeof TAKEN] = "";
    size_t length = 0;
    FILE *json = open_memstream(&text, &length);
    write_json(json, arguments);
    fclose(json);
    struct pollfd answered = {.fd = running, .events = POLLIN};
    taken = send(running, text, length, MSG_NOSIGNAL) == (ssize_t)length && shutdown(running, SHUT_WR) == 0 &&
            poll(&answered, 1, ANSWERS_WITHIN_MS) == 1 &&
            recv(running, answer, sizeof TAKEN - 1, MSG_WAITALL) == sizeof TAKEN - 1 && strcmp(answer, TAKEN) == 0;
    free(text);
  }
  if (running >= 0) close(running);
  return taken;
}

static void become_host(const char *folder, const char *name, int pipe_end) {
  char script[PATH_MAX], icon[PATH_MAX];
  path_in(script, folder, "dist/host/host.js");
  path_in(icon, folder, "resources/icon.png");
  // So that Ctrl+C reaches only the desktop process, and the engine can still write its storage.
  setsid();
  dup2(open("/dev/null", O_RDONLY), STDIN_FILENO);
  dup2(pipe_end, HOST_PIPE);
  // Among them may be the lock of the copy's folder, which is the desktop process's to hold.
  for (int other = HOST_PIPE + 1; other < 256; other++) close(other);
  // Or closed apps would keep processes: see host-process.ts.
  setenv("GJS_DISABLE_JIT", "1", 1);
  // Only an administrator can put a library there: see host-process.ts.
  if (chdir("/") == 0) execlp("gjs", "gjs", "-m", script, name, icon, NULL);
  _exit(127);
}

// Returns the desktop process's end of the pipe, or -1.
static int begin_host(const char *folder, const char *name) {
  int ends[2];
  if (socketpair(AF_UNIX, SOCK_STREAM, 0, ends) != 0) return -1;
  pid_t host = fork();
  if (host == 0) become_host(folder, name, ends[1]);
  close(ends[1]);
  if (host < 0) {
    close(ends[0]);
    return -1;
  }
  char begun[64];
  snprintf(begun, sizeof begun, "%d:%d", host, ends[0]);
  setenv(BEGUN_HOST, begun, 1);
  return ends[0];
}

static pid_t desktop_process;

static void pass_on(int sent, siginfo_t *by, void *context) {
  (void)context;
  // What comes from the console, as with Ctrl+C, reaches the desktop process by itself.
  if (by->si_code <= 0) kill(desktop_process, sent);
}

static void run_node(char **command) {
  // The desktop process handles small texts and now and then a picture. With these settings it gives the memory of both
  // back at once and holds a third less, and starts as soon. What it starts must not inherit them: see memory-settings.ts.
  setenv("NODE_OPTIONS", "--max-semi-space-size=1 --v8-pool-size=1", 1);
  setenv("MALLOC_ARENA_MAX", "1", 1);
  setenv("MALLOC_MMAP_THRESHOLD_", "131072", 1);
  execv(command[0], command);
  fprintf(stderr, "%s: %s\n", command[0], strerror(errno));
  _exit(127);
}

// Whoever ends a program in the middle of its start has no need to hear that it ended.
static int has_failed(int status) {
  if (WIFEXITED(status)) return WEXITSTATUS(status) != 0;
  int by = WTERMSIG(status);
  return by != SIGTERM && by != SIGINT && by != SIGHUP && by != SIGQUIT && by != SIGKILL;
}

// Runs the desktop process to its end. Returns whether it failed before anything stood on the screen.
static int run_watched(char **command, int host_pipe, int *status) {
  int watch[2];
  if (pipe2(watch, O_NONBLOCK) != 0) run_node(command);
  char number[16];
  snprintf(number, sizeof number, "%d", watch[1]);
  setenv(START_WATCH, number, 1);
  desktop_process = fork();
  if (desktop_process < 0) {
    unsetenv(START_WATCH);
    run_node(command);
  }
  if (desktop_process == 0) {
    // Whoever ends this program by force means the application.
    prctl(PR_SET_PDEATHSIG, SIGKILL);
    close(watch[0]);
    run_node(command);
  }
  struct sigaction passing = {.sa_sigaction = pass_on, .sa_flags = SA_SIGINFO | SA_RESTART};
  const int passed[] = {SIGTERM, SIGINT, SIGHUP, SIGQUIT, SIGUSR1, SIGUSR2};
  for (size_t i = 0; i < sizeof passed / sizeof *passed; i++) sigaction(passed[i], &passing, NULL);
  close(watch[1]);
  // The window process ends when nobody holds this end any more.
  if (host_pipe >= 0) close(host_pipe);
  while (waitpid(desktop_process, status, 0) < 0 && errno == EINTR) continue;
  char seen;
  return has_failed(*status) && read(watch[0], &seen, 1) != 1;
}

int main(int count, char **arguments) {
  char folder[PATH_MAX], node[PATH_MAX], name[NAME_MAX], data_name[NAME_MAX];
  find_folder(folder);
  if (!find_version(folder, arguments)) hold(folder);
  name_one_file();
  unsetenv(BEGUN_HOST);
  unsetenv(START_WATCH);
  path_in(node, folder, "runtime/node");
  char *command[count + 2];
  command[0] = node;
  command[1] = folder;
  // With the null at their end.
  memcpy(command + 2, arguments + 1, count * sizeof *arguments);
  // Without them the desktop process does all this itself.
  if (!read_identity(folder, name, data_name, NAME_MAX)) run_node(command);
  int data_folder = open_data_folder(data_name);
  if (data_folder >= 0 && hand_over(data_folder, command + 2)) return 0;
  if (data_folder >= 0) close(data_folder);
  int host_pipe = begin_host(folder, name), status = 0;
  if (run_watched(command, host_pipe, &status)) {
    char script[PATH_MAX];
    path_in(script, folder, "resources/cannot-start");
    // It takes the place of Node among the arguments.
    command[0] = script;
    if (access(script, X_OK) == 0) execv(script, command);
  }
  return WIFEXITED(status) ? WEXITSTATUS(status) : 128 + WTERMSIG(status);
}
