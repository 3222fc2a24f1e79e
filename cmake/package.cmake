# What players install: the client, with what an operator has packed in the folder PACKED and the client.json that he has put there.
# `cpack -G DEB` makes it; docs/own-servers.md. It is named after the folder.
get_filename_component(name ${PACKED} NAME)
set(settings "")
if(EXISTS ${PACKED}/client.json)
  file(READ ${PACKED}/client.json settings)
endif()
string(JSON title ERROR_VARIABLE missing GET "${settings}" window title)
if(missing OR title STREQUAL "" OR NOT name MATCHES "^[a-z0-9][a-z0-9+.-]+$")
  file(REMOVE ${CMAKE_BINARY_DIR}/CPackConfig.cmake)
  message(WARNING "No package: ${PACKED} needs a client.json with a window.title, and a name of small letters, digits and -")
  return()
endif()
set(home lib/games/${name})
# With Ninja cpack builds nothing by itself, and would pack the program of before a change.
install(CODE "execute_process(COMMAND [[${CMAKE_COMMAND}]] --build [[${CMAKE_BINARY_DIR}]] --target client COMMAND_ERROR_IS_FATAL ANY)")
install(TARGETS client DESTINATION ${home})
install(FILES client/alsoft.conf ${PACKED}/client.json DESTINATION ${home})
install(DIRECTORY ${PACKED}/shipped/ DESTINATION ${home}/content)
# By the name of its class, the desktop knows which menu entry a window belongs to.
file(CONFIGURE OUTPUT ${name}.desktop CONTENT "[Desktop Entry]
Type=Application
Name=${title}
Exec=env SDL_VIDEO_X11_WMCLASS=${name} /usr/${home}/client
Icon=/usr/${home}/content/Icon.png
Categories=Game;
")
install(FILES ${CMAKE_BINARY_DIR}/${name}.desktop DESTINATION share/applications)

set(CPACK_VERBATIM_VARIABLES ON)  # a title may have quotes
set(CPACK_PACKAGE_DIRECTORY ${CMAKE_BINARY_DIR})
set(CPACK_PACKAGE_NAME ${name})
set(CPACK_PACKAGE_CONTACT ${title})
set(CPACK_PACKAGE_DESCRIPTION_SUMMARY ${title})
set(CPACK_STRIP_FILES ON)
set(CPACK_DEBIAN_FILE_NAME DEB-DEFAULT)
set(CPACK_DEBIAN_PACKAGE_SECTION games)
set(CPACK_DEBIAN_PACKAGE_SHLIBDEPS ON)
# What the program loads only once it runs.
set(CPACK_DEBIAN_PACKAGE_DEPENDS "libgl1, libegl1, libgles2, fonts-noto-cjk, ca-certificates, xdg-utils")
include(CPack)
